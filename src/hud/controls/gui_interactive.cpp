#include "hud/controls/gui_interactive.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "hud/widgets/rect_transform_extensions.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "quests/log/npc_quest_list.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(GUIInteractive, Component) {
  FIELDS(NameText, HeaderText, NeedText, IconRender, GUIScaling, Sorter)
  METHODS(Select, SetSelected, RestoreSelected)
}

DESCRIBE(GUIScaler, Component) {
  FIELDS(MyScale, ScalePress)
  METHODS(Pressing)
}

DESCRIBE(PressEffect, Component) { FIELDS(PressScale, HeaderText) }

namespace {
constexpr int kUsualOrder = 32760, kFrontOrder = 32767;
constexpr float kRidersReach = 2;

bool Rides() { return Quorvel.Player() && Quorvel.Player()->object().Parent(); }

// A door's prompt stays above the head of whoever jumps there.
float JumpHeightAt(Vec3 door) {
  return Quorvel.Player() && !Rides() ? std::max(0.0f, Quorvel.Player()->object().Position().y - door.y) : 0;
}
}  // namespace

void GUIInteractive::enabled() {
  MyUID = Facade::GetUniqueID();
  letters_ = 0;
}

void GUIInteractive::ApplyTrigger(Ref<InteractiveTrigger> trigger) {
  Trigger = trigger;
  if (NameText) NameText->Text.clear();
  follow();
}

// --- while it is there

void GUIInteractive::frame() {
  if (!Trigger) return;
  Trigger->NeedText = NeedText;
  if (Trigger->InSpected || !Trigger->object().IsActive()) object().Destroy();
}

void GUIInteractive::lateFrame() {
  if (isOver()) {
    object().Destroy();
    return;
  }
  showLabel();
  spell();
  follow();
}

bool GUIInteractive::isOver() const {
  if (!Trigger || (!Trigger->BikedCanPress && Rides())) return true;
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (NeedHas && bag && bag->GetItemNumber(NeedHas) == 0) {
    Log::Info("If don't have <color=yellow>", NeedHas->Name, "</color>");
    return true;
  }
  if (Quorvel.ShowOption || (Quorvel.HUD && Quorvel.HUD->IsDialogOpenned())) return true;
  if (NeedHeld && bag && bag->GetCarryItem() != NeedHeld) return true;
  return isOutOfReach() || (Trigger->Self && !Trigger->Self->IsActive());
}

bool GUIInteractive::isOutOfReach() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (Trigger->InSpected || !player) return Trigger->InSpected;
  const Vec3 place = Trigger->object().Position() + Vec3(Trigger->Offset);
  return Distance(place, player->object().Position()) > Trigger->Distance + (Rides() ? kRidersReach : 0);
}

void GUIInteractive::showLabel() {
  const bool onlyHeader = Trigger->ShowOnlyHeader;
  targetText_ = onlyHeader ? "" : TextShow;
  if (HeaderText) HeaderText->Text = onlyHeader ? TextShow : "";
  if (onlyHeader && NameText) NameText->Text.clear();
}

void GUIInteractive::spell() {
  constexpr float kPause = 0.05f;
  if (!NameText || NameText->Text.size() >= targetText_.size()) return;
  timeDelay_ += Clock::FrameTime();
  if (timeDelay_ < kPause) return;
  timeDelay_ = 0;
  NameText->Text = Texts::Part(targetText_, 0, ++letters_);
}

void GUIInteractive::follow() {
  if (!Trigger) return;
  const Vec3 thing = Trigger->object().Position();
  object().SetPosition(thing + Vec3(Trigger->DrawOffset) + Vec3{0, Trigger->IsProp ? JumpHeightAt(thing) : 0});
  if (Trigger->KeepPositionToTrigger && NameText) NameText->object().SetPosition(thing + Vec3(0, 1));
  if (!IconRender) return;
  if (Trigger->Icon) IconRender->Icon = Trigger->Icon;
  fitIcon();
}

// A portrait is larger than an icon and stands on its lower edge.
void GUIInteractive::fitIcon() {
  constexpr float kIconSize = 64;
  const Vec2 size = IconRender->Icon ? IconRender->Icon.Size() : Vec2();
  const float longest = std::max(size.x, size.y);
  const bool isPortrait = longest > 4 * kIconSize;
  IconRender->Scale = Trigger->SizeIcon * (isPortrait ? 1.3f * kIconSize / longest : 1);
  const Vec2 middle = isPortrait ? size / 2 - IconRender->Icon.Pivot() : Vec2();
  IconRender->object().SetLocalPosition(middle * (-0.01f * IconRender->Scale));
}

// --- tapped

// A moving finger selects it in every frame.
void GUIInteractive::Select() {
  if (selecting_.IsRunning()) return;
  for (const Ref<NPCQuestList>& asking : Find::All<NPCQuestList>()) asking->ResetAskingTime();
  object().SendUpward("Pressing", 0.8f);
  selecting_ = Run(selecting());
}

Routine GUIInteractive::selecting() {
  co_await Seconds(0.1f);
  use();
}

void GUIInteractive::use() {
  if (Quorvel.IsClickOption) return;  // another one was taken a moment ago
  if (Quorvel.HUD && Quorvel.HUD->Interactives) Quorvel.HUD->Interactives->ClearInteractiveGUI();
  Quorvel.IsClickToShowOption = Quorvel.IsClickOption = true;
  if (Trigger) Trigger->OnPressAtMe();
  Quorvel.CustomCursorIndex = 0;
  Quorvel.IsCustomCursor = false;
  if (clicked_ || Quorvel.OnSetting) return;
  if (Trigger && InteractiveManager) {
    if (!Trigger->IsReady) return;
    if (Trigger->HasClickSound && Trigger->HasDoorSound)
      Quorvel.PlayDoorSound();
    else if (Trigger->HasClickSound)
      Quorvel.PlayButtonSound();
    const Ref<Object> thing = Trigger->object();
    const bool goes = Trigger->DestroyAfterClick;
    if (Quorvel.Player()) Trigger->DoActive(Quorvel.Player()->object());
    if (InteractiveManager) InteractiveManager->OnSelectActive(thing);
    if (goes) object().Destroy();
  }
  clicked_ = true;
}

// --- chosen by keys

void GUIInteractive::SetSelected() {
  if (GUIScaling) GUIScaling->MyScale = 1.5f;
  if (Sorter) Sorter->Order = kFrontOrder;
}

void GUIInteractive::RestoreSelected() {
  if (GUIScaling) GUIScaling->MyScale = 1;
  if (Sorter) Sorter->Order = kUsualOrder;
}

// --- sizes

void GUIScaler::lateFrame() {
  if (Quorvel.GUIScale != 0) object().SetScale(Quorvel.GUIScale * MyScale * ScalePress);
}

void PressEffect::enabled() {
  scaleTmp_ = object().Scale();
  if (const Ref<SortingGroup> group = Get<SortingGroup>())  // what stands lower is nearer
    group->Order = static_cast<int>(std::clamp(object().Position().y * -1000 + 3000, -30000.0f, 30000.0f));
}

void PressEffect::frame() {
  const std::vector<Input::Finger>& fingers = Input::Touches();
  if (fingers.empty() && !clicked_) return;
  bool isUnderFinger = false;
  for (const Input::Finger& finger : fingers) {
    if (finger.phase == Input::Phase::Ended || finger.overInterface) continue;
    for (const Ref<PickArea>& area : PickArea::Under(finger.position))
      isUnderFinger = isUnderFinger || area->object().IsBelow(object());
  }
  if (isUnderFinger != clicked_) press(isUnderFinger);
}

void PressEffect::press(bool down) {
  clicked_ = down;
  Quorvel.CurrentHover = down ? Ref<PressEffect>(this) : Ref<PressEffect>();
  object().SetScale(down ? scaleTmp_ * PressScale : scaleTmp_);
  Show(HeaderText, !down);
}
