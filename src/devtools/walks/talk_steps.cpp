#include "core/quorvel.h"
#include "devtools/walks/hands.h"
#include "engine/objects/find.h"
#include "engine/ui/graphics.h"
#include "engine/ui/touch_test.h"
#include "hud/player_hud.h"
#include "quests/dialog/dialog_options.h"
#include "quests/dialog/gui_dialog.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/daily_reward.h"
#include "quests/story/story_line.h"

// Steps of written walks for talk, quests and the story, in either language.
//
//   page Accept            until a page with this answer of talk.json is typed out, for a picture
//   page STORY_GONEHOME_1  the same by its id; pages of the story before it are read
//   answer Accept          reads on to the page with this answer, also through the story, and gives it
//   read                   reads whatever speaks unasked, until one can play and the story has no more to say for now
//   read GONEHOME          the same until this piece of the story has ended
//   quest FRM1 running     until that is so; or `met`, or `done`
namespace {
using Said = const std::vector<std::string>&;

Walk::Progress doneIf(bool isSo, std::string otherwise) {
  return {isSo ? Walk::Progress::Done : Walk::Progress::Waiting, std::move(otherwise)};
}

const NPCDialog* openPage() {
  const Ref<GUIDialog> window = GUIDialog::OfGame();
  return window && window->ReadedDialog ? &*window->ReadedDialog : nullptr;
}

bool isStoryOpen() { return openPage() && Quorvel.StoryLine->IsStory(openPage()->DialogID); }

// Once the whole page has been seen.
Ref<GUINPCOption> buttonOf(std::string_view answer) {
  if (!openPage() || GUIDialog::OfGame()->IsBeingWritten()) return {};
  for (const Ref<GUINPCOption>& button : Find::All<GUINPCOption>())
    if (button->Option.OptionID == answer) return button;
  return {};
}

bool give(std::string_view answer, Hands& hands) {
  const Ref<GUINPCOption> button = buttonOf(answer);
  return button && hands.Tap(button->text->Text);
}

std::string whatIsSaid() { return openPage() ? "the page says: " + openPage()->TextENG : "nobody talks"; }

Walk::Progress awaitPage(Said words, Hands& hands) {
  if (openPage() && openPage()->DialogID == words[0]) return doneIf(bool(buttonOf(openPage()->Option[0].OptionID)), "");
  if (!openPage() || isStoryOpen()) DealWithInterruption(hands);
  const bool isThere = bool(buttonOf(words[0]));
  if (!isThere) give("AndThen", hands);
  return doneIf(isThere, whatIsSaid());
}

Walk::Progress giveAnswer(Said words, Hands& hands) {
  const bool isGiven = give(words[0], hands);
  if (!isGiven && isStoryOpen()) DealWithInterruption(hands);
  if (!isGiven) give("AndThen", hands);
  return doneIf(isGiven, whatIsSaid());
}

// The next piece that comes without any doing.
std::string storyToCome() {
  if (!Quorvel.StoryLine->StoryWaiting.empty()) return Quorvel.StoryLine->StoryWaiting.back();
  for (const StoryDialog& story : Quorvel.StoryLine->Storys)
    if (story.IsDue() && !Quorvel.story->IsStoryPassed(story.StoryKey)) return story.StoryKey;
  return "";
}

Walk::Progress readStory(Said words, Hands& hands) {
  if (!words[0].empty() && Quorvel.story && Quorvel.story->IsStoryEnded(words[0])) return doneIf(true, "");
  if (DealWithInterruption(hands)) return {.why = whatIsSaid()};
  if (!CanPlay()) return {.why = "the game is held up"};
  const std::string next = storyToCome();
  return doneIf(words[0].empty() && next.empty(), "still to come: " + next);
}

Walk::Progress awaitQuest(Said words, Hands& hands) {
  const PlayerQuestsManager& log = *Quorvel.playerQuest;
  const QuestRef running = log.GetIncompleteQuest(words[0]);
  const std::string state = log.IsCompleted(words[0])        ? "done"
                            : !running                       ? "not taken"
                            : log.IsObjectivePassed(running) ? "met"
                                                             : "running";
  if (state != words[1] && isStoryOpen()) DealWithInterruption(hands);
  return doneIf(state == words[1], "it is " + state);
}

const bool talkIsTaught = TeachErrand("page", awaitPage) && TeachErrand("answer", giveAnswer) &&
                          TeachErrand("read", readStory) && TeachErrand("quest", awaitQuest);
}  // namespace

bool DealWithInterruption(Hands& hands) {
  const bool isGiftOpen = Quorvel.HUD && Quorvel.HUD->DayReward && IsShown(Quorvel.HUD->DayReward->Frame);
  if (!isGiftOpen && !openPage()) return false;
  hands.Hold({});
  if (isGiftOpen)
    hands.Tap("TakeGift");
  else if (!openPage()->Option.empty())
    give(openPage()->Option.back().OptionID, hands);
  return true;
}
