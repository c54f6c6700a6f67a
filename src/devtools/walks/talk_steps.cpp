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
//   answer Accept          reads the page to its end and gives this answer; whoever thanks for an errand first is heard
//   read GONEHOME          reads what the story has to say, until this piece has ended
//   quest FRM1 running     until that is so; or `met`, or `done`
namespace {
using Said = const std::vector<std::string>&;

Walk::Progress DoneIf(bool isSo, std::string otherwise) {
  return {isSo ? Walk::Progress::Done : Walk::Progress::Waiting, std::move(otherwise)};
}

const NPCDialog* OpenPage() {
  const Ref<GUIDialog> window = GUIDialog::OfGame();
  return window && window->ReadedDialog ? &*window->ReadedDialog : nullptr;
}

bool IsStoryOpen() { return OpenPage() && Quorvel.StoryLine->IsStory(OpenPage()->DialogID); }

// Once the page is typed out.
Ref<GUINPCOption> ButtonOf(std::string_view answer) {
  if (!OpenPage() || GUIDialog::OfGame()->DialogText->VisibleCharacters >= 0) return {};
  for (const Ref<GUINPCOption>& button : Find::All<GUINPCOption>())
    if (button->Option.OptionID == answer) return button;
  return {};
}

bool Give(std::string_view answer, Hands& hands) {
  const Ref<GUINPCOption> button = ButtonOf(answer);
  return button && hands.Tap(button->text->Text);
}

void HearThanks(Hands& hands) { Give("ByTheWay", hands); }

std::string WhatIsSaid() { return OpenPage() ? "the page says: " + OpenPage()->TextENG : "nobody talks"; }

Walk::Progress AwaitPage(Said words, Hands& hands) {
  if (OpenPage() && OpenPage()->DialogID == words[0]) return DoneIf(bool(ButtonOf(OpenPage()->Option[0].OptionID)), "");
  if (!OpenPage() || IsStoryOpen()) DealWithInterruption(hands);
  HearThanks(hands);
  return DoneIf(bool(ButtonOf(words[0])), WhatIsSaid());
}

Walk::Progress GiveAnswer(Said words, Hands& hands) {
  HearThanks(hands);
  return DoneIf(Give(words[0], hands), WhatIsSaid());
}

Walk::Progress ReadStory(Said words, Hands& hands) {
  if (Quorvel.story && Quorvel.story->IsStoryEnded(words[0])) return DoneIf(true, "");
  DealWithInterruption(hands);
  return {.why = WhatIsSaid()};
}

Walk::Progress AwaitQuest(Said words, Hands& hands) {
  const PlayerQuestsManager& log = *Quorvel.playerQuest;
  const QuestRef running = log.GetIncompleteQuest(words[0]);
  const std::string state = log.IsCompleted(words[0])        ? "done"
                            : !running                       ? "not taken"
                            : log.IsObjectivePassed(running) ? "met"
                                                             : "running";
  if (state != words[1] && IsStoryOpen()) DealWithInterruption(hands);
  return DoneIf(state == words[1], "it is " + state);
}

const bool talkIsTaught = TeachErrand("page", AwaitPage) && TeachErrand("answer", GiveAnswer) &&
                          TeachErrand("read", ReadStory) && TeachErrand("quest", AwaitQuest);
}  // namespace

bool DealWithInterruption(Hands& hands) {
  const bool isGiftOpen = Quorvel.HUD && Quorvel.HUD->DayReward && IsShown(Quorvel.HUD->DayReward->Frame);
  if (!isGiftOpen && !OpenPage()) return false;
  hands.Hold({});
  if (isGiftOpen)
    hands.Tap("TakeGift");
  else if (!OpenPage()->Option.empty())
    Give(OpenPage()->Option.back().OptionID, hands);
  return true;
}
