#include "quests/dialog/gui_dialog.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/double_tap.h"
#include "engine/ui/key_button.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"
#include "hud/widgets/value_bar.h"
#include "npcs/character/npc_character.h"
#include "npcs/character/npc_dialog_list.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/dialog/action_text.h"
#include "quests/dialog/dialog_options.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"

DESCRIBE(GUIDialog, Component) {
  FIELDS(OptionLoader, DialogText, HeaderText, NPCBigName, HeaderBadge, NamePlate, Hearts, Content, Hurry, NPCIcon,
         NPCImage, IconForNothing, IconDefault, OptionDelay)
  METHODS(RunDialog, RunDialogAt, NextDialog, GoToDialog, CallAction, OpenHUD, MakeContact, AcceptQuest, CompleteQuest,
          ShowMain, GoBack, GoOn)
}

namespace {
constexpr float kLeastTextHeight = 80;

void noteStoryPage(const NPCDialog& dialog) {
  if (!Quorvel.StoryLine || !Quorvel.StoryLine->IsStory(dialog.DialogID)) return;
  const std::vector<std::string> id = Texts::Split(dialog.DialogID, '_');
  if (Quorvel.story && id.size() > 2) Quorvel.story->SetLatestStory(id[1]);
  Quorvel.TargetShowedOptions = {};
}

// The player's name is grey; no tag of the text and no line's end is typed.
std::string asTyped(std::string_view written, std::string_view playerName) {
  const std::string marked = Texts::Replace(std::string(written), "<NAME>", "\1");
  const std::string name = Str(" <color=grey>", Texts::WithoutTags(playerName), "</color> ");
  return Texts::Replace(Texts::Replace(Texts::WithoutTags(marked), "\n", ""), "\1", name);
}
}  // namespace

Ref<GUIDialog> GUIDialog::OfGame() { return Quorvel.HUD ? Quorvel.HUD->Dialog : nullptr; }

// --- pages

void GUIDialog::GetWelcomeDialog(Ref<NPCDialogList> npc) {
  if (!npc) return;
  NPCObject = npc->object();
  StartDialog(npc->AllDialog);
}

void GUIDialog::StartDialog(std::vector<NPCDialog> dialogs, int index) {
  SetDialog(std::move(dialogs));
  RunDialogAt(index);
}

void GUIDialog::SetDialog(std::vector<NPCDialog> dialogs) {
  CurrentDialog = std::move(dialogs);
  DialogIndex = 0;
}

void GUIDialog::RunDialog() {
  indexText = 0;
  if (hasPage(DialogIndex)) ReadDialog(CurrentDialog[static_cast<size_t>(DialogIndex)]);
}

void GUIDialog::RunDialogAt(int index) {
  DialogIndex = index;
  RunDialog();
}

void GUIDialog::GoToDialog(int index) {
  if (hasPage(index)) RunDialogAt(index);
}

void GUIDialog::ReadDialog(NPCDialog dialog) {
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) player->StopSelling();
  noteStoryPage(dialog);
  if (Quorvel.TargetShowedOptions)
    Quorvel.TargetShowedOptions->SendUpward("NPCStartSpeaking",
                                            Facade::SpeakLength(dialog.TextNow(), Quorvel.Language));
  Quorvel.ClearNPCOption();
  Quorvel.ResetOptions();
  if (HeaderBadge) HeaderBadge->object().Show();
  if (Quorvel.Player()) setText(dialog.TextNow());
  if (OptionLoader) OptionLoader->Clear();
  ReadedDialog = std::move(dialog);
  dialogWaitingDraw = true;
  timeTmp = Clock::RealNow();
}

// The whole text is set at once and only uncovered, so that no word jumps to the next line while it is typed.
void GUIDialog::setText(const std::string& written) {
  TargetDialogText = asTyped(written, Quorvel.Player()->Name);
  textLength = static_cast<int>(Texts::Length(Texts::WithoutTags(TargetDialogText)));
  if (!DialogText) return;
  DialogText->SetText(TargetDialogText);
  DialogText->VisibleCharacters = 0;
}

Routine GUIDialog::drawOption(NPCDialog dialog) {
  co_await Seconds(OptionDelay);
  if (OptionLoader) OptionLoader->LoadOption(dialog.Option);
}

// --- for buttons

void GUIDialog::CallAction(const std::string& text) {
  if (const std::optional<ActionText> action = ActionText::OfCall(text); action && NPCObject)
    action->SendUpward(*NPCObject);
}

void GUIDialog::OpenHUD(const std::string& text) {
  if (Quorvel.HUD) Quorvel.HUD->object().Send(text);
}

void GUIDialog::MakeContact() {
  if (Quorvel.playerQuest) Quorvel.playerQuest->MakeContactCurrentNPC();
}

void GUIDialog::GoBack() {
  if (!isStory() && Quorvel.HUD) return Quorvel.HUD->NPCCloseAll();
  readOn();
}

bool GUIDialog::isStory() const {
  return ReadedDialog && Quorvel.StoryLine && Quorvel.StoryLine->IsStory(ReadedDialog->DialogID);
}

// The story comes unasked. Whoever was jumping, and jumps on for a moment, turns no page by that.
bool GUIDialog::isStartled() {
  constexpr double kMoment = 3, kPause = 0.8;
  const double now = Clock::RealNow(), before = std::exchange(pressedAt_, now);
  return isStory() && now - openedAt_ < kMoment && now - before < kPause;
}

void GUIDialog::GoOn() {
  indexText = textLength;
  if (dialogWaitingDraw) drawOptions();
}

void GUIDialog::pointerClicked(const PointerPress& press) {
  const bool isKey = press.finger < 0;
  isKey && !pressedTooSoon_ ? readOn() : GoOn();  // the last letter may come before the key is up
}

// Keys turn the page, too, where there is nothing to choose.
void GUIDialog::readOn() {
  const std::vector<Ref<GUINPCOption>> answers = object().GetAllBelow<GUINPCOption>();
  if (IsBeingWritten() || answers.size() != 1) return GoOn();
  answers.front()->ActiveOption();
}

// Where there is a choice, the keys give the marked answer. But not at once: whoever reads on quickly hasn't seen the
// answers yet, so for half a second after each press they still belong to the page, and its sign stays.
void GUIDialog::lendKeys() {
  const bool hasChoice = !IsBeingWritten() && object().GetAllBelow<GUINPCOption>().size() > 1;
  const bool isReading = std::ranges::any_of(object().GetAllBelow<KeyButton>(), [](const Ref<KeyButton>& key) {
    return key->IsActiveAndEnabled() && Input::IsHeld(key->Pressed);
  });
  if (!hasChoice || isReading) keysReadUntil_ = Clock::RealNow() + DoubleTap::kSeconds;
  const bool isForPage = Clock::RealNow() < keysReadUntil_;
  if (const Ref<KeyButton> key = Get<KeyButton>()) key->SetEnabled(isForPage);
  Show(Hurry, IsBeingWritten() || (hasChoice && isForPage));
}

// --- life

void GUIDialog::enabled() {
  if (!OptionLoader) OptionLoader = Get<NPCOptionLoader>();
  TargetText.clear();
  indexText = DialogIndex = 0;
  openedAt_ = pressedAt_ = Clock::RealNow();
  if (Quorvel.HUD) Quorvel.HUD->ResetBigIcon();
}

void GUIDialog::frame() {
  Quorvel.ClearNPCOption();
  findSpeaker();
  type();
  showSpeaker();
  if (dialogWaitingDraw && Clock::RealNow() - timeTmp >= static_cast<double>(OptionDelay)) drawOptions();
  lendKeys();
  fitContent();
  if (TargetDialogText.empty() && Quorvel.HUD) Quorvel.HUD->CloseAll();
}

void GUIDialog::findSpeaker() const {
  if (!ReadedDialog || !Quorvel.playerQuest) return;
  if (Texts::Contains(ReadedDialog->DialogID, "STORY"))
    Quorvel.playerQuest->CurrentNPC = {};
  else if (Quorvel.CurrentTalkingTo)
    Quorvel.playerQuest->CurrentNPC = Quorvel.CurrentTalkingTo->Get<NPCCharacter>();
}

void GUIDialog::type() {
  const double interval = Clock::RealFrameTime() >= 1.0f / 30 ? 0.01 : 0.02;
  if (indexText < textLength && Clock::RealNow() - timeCooldownTextTmp >= interval) {
    ++indexText;
    Quorvel.PlayTypeSound();
    timeCooldownTextTmp = Clock::RealNow();
  }
  if (DialogText) DialogText->VisibleCharacters = indexText < textLength ? indexText : -1;
}

void GUIDialog::showSpeaker() {
  if (!Quorvel.playerQuest) return;
  const Ref<NPCCharacter> npc = Quorvel.playerQuest->CurrentNPC;
  if (NPCIcon) NPCIcon->Shown = npc ? npc->Icon : IconForNothing;
  if (npc && Quorvel.HUD) Quorvel.HUD->SetBigNPCIcon(npc->ImageBigIcon);
  Show(NamePlate, static_cast<bool>(npc));
  SetText(NPCBigName, npc ? Tr(npc->NameENG, npc->Name) : "");
  if (const Ref<RelationshipManager> friends = Quorvel.relationshipManager; npc && Hearts && friends)
    Hearts->SetBar(static_cast<float>(std::max(friends->GetRelationLevel(npc->NPCKey), 0)),
                   static_cast<float>(friends->Presets.size()));
}

void GUIDialog::drawOptions() {
  dialogWaitingDraw = false;
  if (OptionLoader && ReadedDialog) OptionLoader->LoadOption(ReadedDialog->Option);
}

void GUIDialog::fitContent() {
  if (DialogText && Content) Content->SetHeight(std::max(kLeastTextHeight, DialogText->NeededSize().y));
}
