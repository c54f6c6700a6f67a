#include "hud/controls/gui_interactive.h"

#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/pictures/sheets.h"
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
  FIELDS(NameText, HeaderText, NeedText, KeyText, IconRender, Plate, GUIScaling, Sorter)
  METHODS(Select, SetSelected, RestoreSelected)
}

DESCRIBE(GUIScaler, Component) {
  FIELDS(MyScale, ScalePress, Enabled)
  METHODS(Pressing)
}

DESCRIBE(PressEffect, Component) { FIELDS(Layer, ScaleHover, PressScale, HowerTop, HeaderText) }

namespace {
constexpr int kUsualOrder = 32760, kFrontOrder = 32767;
constexpr float kRidersReach = 2;

bool rides() { return Quorvel.Player() && Quorvel.Player()->object().Parent(); }
}  // namespace

void GUIInteractive::enabled() {
  MyUID = Facade::GetUniqueID();
  seconds_ = 0;
}

void GUIInteractive::ApplyTrigger(Ref<InteractiveTrigger> trigger) {
  Trigger = trigger;
  if (!Trigger) return;
  IconSize = Trigger->SizeIcon;
  RequestEmpty = Trigger->EquippedNeedToEmpty;
  ItemRequestCarry = std::make_shared<ItemCollector>();
  ItemRequestCarry->Item = Trigger->RequireCarryEquipped();
  seenAt_ = place(0);
  measure();
  showLabel();
  follow();
}

void GUIInteractive::measure() {
  constexpr float kPlate = 2.2f, kGap = 0.1f;  // a plate is as large as its icon asks for
  width_ = kPlate * IconSize;
  const Ref<WorldText> text = Trigger->ShowOnlyHeader ? HeaderText : NameText;
  if (!text || TextShow.empty()) return;
  text->Text = TextShow;
  width_ = std::max(width_, text->TextSize().x + kGap);
}

// --- beside its neighbours

float GUIInteractive::place(float aside) const {
  return Trigger->object().Position().x + Trigger->DrawOffset.x + aside;
}

float GUIInteractive::WayBeside(const GUIInteractive& other, float side) const {
  return other.place(*other.Trigger->Aside) + side * (width_ + other.width_) / 2 * Quorvel.GUIScale - place(0);
}

bool GUIInteractive::WouldTouch(const GUIInteractive& other, float aside) const {
  const float between = std::abs(place(aside) - other.place(*other.Trigger->Aside));
  return between < (width_ + other.width_) / 2 * Quorvel.GUIScale - 0.01f;
}

void GUIInteractive::MoveAside() {
  shift_ = seconds_ == 0 ? *Trigger->Aside : std::lerp(shift_, *Trigger->Aside, 0.2f);
  seenAt_ = place(0);
  follow();
}

// --- while it is there

void GUIInteractive::frame() {
  if (!Trigger) return;
  Trigger->NeedText = NeedText;
  if (Trigger->InSpected || !Trigger->IsActiveAndEnabled()) object().Destroy();
}

void GUIInteractive::lateFrame() {
  if (isOver()) {
    if (Trigger && isOutOfReach()) Trigger->Aside.reset();
    object().Destroy();
    return;
  }
  seconds_ += Clock::FrameTime();
  showLabel();
  follow();
}

bool GUIInteractive::isOver() const {
  if (!Trigger || (!Trigger->BikedCanPress && rides())) return true;
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (NeedHas && bag && bag->GetItemNumber(NeedHas) == 0) {
    Log::Info("If don't have <color=yellow>", NeedHas->Name, "</color>");
    return true;
  }
  if (Quorvel.ShowOption || (Quorvel.HUD && Quorvel.HUD->IsDialogOpenned())) return true;
  return isHeldWrong() || isOutOfReach() || (Trigger->Self && !Trigger->Self->IsActive());
}

bool GUIInteractive::isHeldWrong() const {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag || !ItemRequestCarry || !ItemRequestCarry->Item) return false;
  const ItemStack held = bag->GetPrimaryEquipCollector();
  if (!held || held->Item != ItemRequestCarry->Item) return true;
  if (!RequestEmpty || !held->IsMaximumData() || Trigger->IsAvairable()) return false;
  Log::Info("If Full data ", held->Item->Name, "/", ItemRequestCarry->Item->Name);
  return true;
}

bool GUIInteractive::isOutOfReach() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (Trigger->InSpected || !player) return Trigger->InSpected;
  const Vec3 place = Trigger->object().Position() + Vec3(Trigger->Offset);
  return Distance(place, player->object().Position()) > Trigger->Distance + (rides() ? kRidersReach : 0);
}

// The name comes letter by letter.
void GUIInteractive::showLabel() {
  constexpr float kPerLetter = 0.05f;
  const bool onlyHeader = Trigger->ShowOnlyHeader;
  if (HeaderText) HeaderText->Text = onlyHeader ? TextShow : "";
  if (NameText) NameText->Text = Texts::Part(TextShow, 0, onlyHeader ? 0 : static_cast<size_t>(seconds_ / kPerLetter));
  if (KeyText) KeyText->Text = std::exchange(Key, "");
}

void GUIInteractive::follow() {
  const Vec3 thing = Trigger->object().Position();
  object().SetPosition(thing + Vec3(Trigger->DrawOffset + Vec2(shift_, 0)));
  if (Trigger->KeepPositionToTrigger && NameText) NameText->object().SetPosition(thing + Vec3(0, 1));
  if (!IconRender) return;
  if (Trigger->Icon) IconRender->Icon = Trigger->Icon;  // building sites change theirs
  fitIcon();
}

// A portrait is larger than an icon and stands on its lower edge.
void GUIInteractive::fitIcon() {
  constexpr float kIconSize = 64, kUsual = 0.5f;
  if (Plate) Plate->SetScale(IconSize / kUsual);
  const bool isThere = !IconRender->Icon || !Sheets::IsOnItsWay(*IconRender->Icon.info());
  for (const Ref<Object>& part : {Plate, Ref<Object>(IconRender->object())}) Show(part, isThere);  // all or nothing
  if (KeyText && !isThere) KeyText->Text.clear();
  const Vec2 size = IconRender->Icon ? IconRender->Icon.Size() : Vec2();
  const float longest = std::max(size.x, size.y);
  const bool isPortrait = longest > 4 * kIconSize;
  IconRender->Scale = IconSize * (isPortrait ? 1.3f * kIconSize / longest : 1);
  const Vec2 middle = isPortrait ? size / 2 - IconRender->Icon.Pivot() : Vec2();
  IconRender->object().SetLocalPosition(middle * (-0.01f * IconRender->Scale));
}

// --- tapped

bool GUIInteractive::IsHarvest() const { return Trigger && Trigger->ActiveMethod.starts_with("Havest"); }

// Whoever taps on and on uses the same thing again, or harvests on. All else has only come under his finger meanwhile:
// a person, a letter, or the door that leads back.
bool GUIInteractive::isMeant() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Input || !player->Input->IsTappingOn() || !Trigger) return true;
  return IsHarvest() || (InteractiveManager && InteractiveManager->GoesOnWith(Trigger->object()));
}

void GUIInteractive::Select() {
  if (selecting_.IsRunning() || !isMeant()) return;  // a moving finger selects it in every frame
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
  Quorvel.SetCustomMouse(0);
  if (Quorvel.OnSetting || !Trigger || !Trigger->IsReady || !InteractiveManager) return;
  if (Trigger->HasClickSound) Trigger->HasDoorSound ? Quorvel.PlayDoorSound() : Quorvel.PlayButtonSound();
  const Ref<Object> thing = Trigger->object();
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) {
    if (player->Input) player->Input->OnUsed();
    Trigger->DoActive(player->object());
  }
  InteractiveManager->OnSelectActive(thing);
  if (Trigger && Trigger->DestroyAfterClick) object().Destroy();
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
  scaleTmp_ = object().Scale() * Quorvel.GUIScale;
  object().SetScale(scaleTmp_);
}

void PressEffect::started() {
  if (const Ref<SortingGroup> group = Get<SortingGroup>())  // what stands lower is nearer
    group->Order = static_cast<int>(std::clamp(object().Position().y * -1000 + 3000, -30000.0f, 30000.0f));
}

Ref<Object> PressEffect::pressedAt(Vec2 screen) const {
  for (const Ref<PickArea>& area : PickArea::Under(screen))
    if (area->object().Layer() == Layer && area->object().IsBelow(object())) return area->object();
  return {};
}

void PressEffect::frame() {
  const std::vector<Input::Finger>& fingers = Input::Touches();
  if (fingers.empty() || fingers.front().phase != Input::Phase::Began) return;
  if (Quorvel.CurrentHover == this) Quorvel.CurrentHover = {};
  object().SetScale(scaleTmp_);
  if (const Ref<SortingGroup> group = Get<SortingGroup>()) group->Sorting = SortingLayer::AlwaysTop;
  const Ref<Object> pressed = pressedAt(fingers.front().position);
  if (!pressed) return;
  pressed->SetScale(scaleTmp_ * (clicked_ ? PressScale : ScaleHover));
  if (std::exchange(clicked_, true)) return Show(HeaderText, false);
  Quorvel.CurrentHover = this;
  if (const Ref<SortingGroup> group = pressed->Get<SortingGroup>(); group && HowerTop)
    group->Sorting = SortingLayer::UI;
}
