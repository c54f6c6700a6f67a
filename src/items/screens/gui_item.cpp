#include "items/screens/gui_item.h"

#include <algorithm>
#include <cmath>

#include "characters/damage/damage_package.h"
#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "hud/feedback/skill_buff_display.h"
#include "hud/player_hud.h"
#include "hud/widgets/value_bar.h"
#include "items/definitions/item_data.h"
#include "items/definitions/prices.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_detail.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"
#include "skills/skill_manager.h"

DESCRIBE(GUIItem, Component) {
  FIELDS(Item, Type, Available, Icon, ActiveIcon, AlphaActive, Alphaindependent, CanHideIcon, Name, Num, Price, Coin,
         ModText, NumHaveInShop, SpecialData, AmmoText, DataText, DataTextPlus, InNeedText, UpgradedColor,
         ShowSpaceUsed, DurabilityBar, Unable, UnableMark, FavoriteIcon, Notification, InNeed, PassiveObject,
         AutoUseIcon, UseIcon, EatIcon, BetterObj, Selected, Worn, Options, ButtonOptions, EatButton, UseButton,
         CooldownImg, CooldownTime, PauseImage, EnergyIcon)
  METHODS(Use, Equip, GiveNPC, Drop, Transfer, Buy, Sell, Move, UnEquip, DirectEat, DirectTransfer, UpgradeSkill,
          GetDetail, Marked, GetCanUseOnPause, RemoveShortcut)
}
DESCRIBE(GUIItemTypeOption, Component) { FIELDS(Button, Type) }

namespace {
enum Option { kSell = 0, kBuy = 1, kTransfer = 2, kUse = 3, kGive = 5, kRaiseSkill = 6, kOptions = 7 };
}  // namespace

bool GUIItem::isSkill() const { return Item && Item->Type == EquipType::Skill; }
bool GUIItem::IsCanUse() const { return Item && Item->IsCanUse(); }

void GUIItem::SetupItem(const ItemStack& collector) {
  if (!collector) return;
  Collector = collector;
  Item = collector->Item;
}

void GUIItem::SetupItem(Ref<ItemData> item) {
  if (!item) return;
  Collector = nullptr;
  Item = item;
}

void GUIItem::PlayEquipSound() {
  if (Item) Quorvel.PlayAtPlayerSound(Chance::Pick(Item->EquipSound));
}

void GUIItem::RemoveShortcut() { Show(PauseImage, false); }

bool GUIItem::onVisible() const {
  const Ref<UiRect> rect = Get<UiRect>();
  const Ref<Canvas> canvas = Canvas::Main();
  if (!rect || !canvas) return false;
  const Box box = rect->CanvasBox();
  const float half = canvas->Size().y / 2;
  return box.Max().y >= -half && box.min.y <= half;
}

void GUIItem::started() {
  if (UseIcon && EatIcon) {
    UseIcon->Hide();
    EatIcon->Hide();
  }
  SetupItem(Collector);
  ShowOption(Type);
  if (CooldownImg) CooldownImg->Amount = 0;
  if (!isSkill() && Collector) Collector->CooldownInUse = Collector->CooldownInUseMax = 1;  // runs out at once
  SetText(CooldownTime, "");
}

// --- first pass: what it is and what it offers

void GUIItem::frame() {
  if (!Available) Type = DetailType::None;
  Show(Options, Available);
  Show(Notification, Collector && Collector->Notification);
  Show(Selected, Collector && Quorvel.HUD && Quorvel.HUD->itemDetail && Quorvel.HUD->itemDetail->IsShowing(*this));
  Show(Worn, Type == DetailType::OnEquiped && Item);
  skilled = isSkill() ? SkillManager::Find(Item->ItemKey) : nullptr;
  if (!skilled) Show(AutoUseIcon, false);
  if (!skilled) Show(PauseImage, false);
  Show(PassiveObject, skilled && !skilled->IsActive);
  if (Icon && !Alphaindependent) Icon->Tint.a = 1;
  if (isSkill() && Available) ShowOption(Type);
  if (!onVisible()) return;

  showUpgradeLevel();
  showQuestNeeds();
  compareWithBag();
  Show(BetterObj, Facade::IsBetter(Item, Collector));
  if (isSkill()) return showSkillState();
  ShowOption(Type);
  showUnable(Item && (!Available || (Type != DetailType::GiveWeapon && !IsCanUse())));
}

void GUIItem::showUnable(bool unable) {
  if (Unable) Unable->object().Show(unable);
  Show(UnableMark, unable);
  constexpr float kPale = 0.45f;
  if (Icon && unable && !Alphaindependent) Icon->Tint.a = kPale;
}

void GUIItem::showUpgradeLevel() {
  if (!DataTextPlus) return;
  const bool isUpgraded =
      Collector && Collector->Item && Collector->Data != 0 && Collector->Item->Mod.DamageType != DamagesType::Watering;
  DataTextPlus->SetText(isUpgraded ? "+" + Numbers::Shortest(Collector->Data) : "");
  if (isUpgraded) DataTextPlus->Tint = Collector->UpgradeColor().value_or(UpgradedColor);
}

// What running quests still ask for is marked while one gives things away, and where it is greyed; shops count it.
void GUIItem::showQuestNeeds() {
  const bool isGiving = !Available || Type == DetailType::Transfer || Type == DetailType::GiveToNPC;
  const bool isListing =
      !isGiving && Type != DetailType::OnInventory && Type != DetailType::Selling && Type != DetailType::OnEquiped;
  const bool hasQuests = Item && Quorvel.playerQuest;
  Show(InNeed, InNeed && isGiving && hasQuests && Quorvel.playerQuest->IsItemKeyNeeded(Item->ItemKey));
  if (!InNeedText) return;
  const int missing = hasQuests && isListing && Played::Inventory() ? Quorvel.ItemInShopNeeded({Item->ItemKey}) : 0;
  InNeedText->SetText(missing < 0 ? Str(missing) : "");
}

// A shop shows its weapons loaded, and how many of a thing the player has.
void GUIItem::compareWithBag() {
  SetText(NumHaveInShop, "");
  if (Type != DetailType::Buying || !Item) return;
  if (Collector) Collector->Ammo = Item->AmmoMax;
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag) return;
  if (Icon && !Alphaindependent && bag->CheckItemNumber(Item, 1)) Icon->Tint.a = 0.4f;
  const int32_t has = bag->GetItemNumber(Item->ItemKey);
  if (has > 0) SetText(NumHaveInShop, Str(has));
}

void GUIItem::showSkillState() {
  const bool waits = skilled && !skilled->CanUseOnPause && Quorvel.TimeScale < 1;
  Show(PauseImage, waits);
  if (UseButton) UseButton->Usable = !waits;
  showUnable(!skilled || !skilled->Aviarable);
}

void GUIItem::ShowOption(DetailType type) {
  const bool canUse = ButtonOptions.size() >= kOptions && IsCanUse(), isSkillOffered = canUse && isSkill() && skilled;
  if (isSkillOffered) {
    Type = DetailType::Skill;
    Show(AutoUseIcon, !skilled->CanPress);
  }
  const int offered = offeredButton(type, canUse);
  for (int i = 0; i < std::ssize(ButtonOptions); ++i) {
    if (!ButtonOptions[i]) continue;
    if (const Ref<GUIItemTypeOption> look = ButtonOptions[i]->Get<GUIItemTypeOption>(); look && Item)
      look->Type = Item->Type;
    ButtonOptions[i]->Show(i == offered || (i == kRaiseSkill && isSkillOffered && CanBeRaised()));
  }
  Show(EatButton, canUse && type == DetailType::Transfer && Collector && Item->Type == EquipType::Eatable);
}

int GUIItem::offeredButton(DetailType type, bool canUse) const {
  constexpr int kNothing = -1;
  if (canUse && isSkill())
    return skilled && skilled->Aviarable && skilled->CanPress && skilled->Level > 0 && skilled->IsActive ? kUse
                                                                                                         : kNothing;
  if (type == DetailType::Transfer) return kTransfer;
  if (type == DetailType::GiveToNPC || type == DetailType::GiveWeapon) return kGive;
  if (!canUse) return kNothing;
  return type == DetailType::OnInventory ? kUse
         : type == DetailType::Buying    ? kBuy
         : type == DetailType::Selling   ? kSell
                                         : kNothing;
}

bool GUIItem::CanBeRaised() const {
  const CharacterStatus* status = Played::Status();
  if (!Item || !skilled || !status) return false;
  const bool isRunning = Quorvel.HUD && Quorvel.HUD->SkillBuffs && Quorvel.HUD->SkillBuffs->IsSkilling(Item->ItemKey);
  return status->JobPoint > 0 && skilled->Aviarable && skilled->CanRise() && !isRunning;
}

// --- late pass: what has come of it in this frame

void GUIItem::lateFrame() {
  Show(FavoriteIcon, Item && Quorvel.HUD && Quorvel.HUD->FavoriteItemKey == Item->ItemKey);
  if (!Item) return clear();
  Show(UseIcon, Item->Type != EquipType::Eatable);
  Show(EatIcon, Item->Type == EquipType::Eatable);
  showCooldown();
  if (Collector) {
    showStack();
  } else {
    if (Icon) Icon->Shown = Item->Icon;
    if (Icon) Icon->object().Show();
    if (DurabilityBar) DurabilityBar->object().Hide();
    // A list writes how many there are; one alone needs no number.
    if (Num && (!Item->Stack || Numbers::IntOr0(Num->Text) <= 1)) Num->SetText("");
  }
  showPrice();
  showName();
  const bool hasRounds = Collector && Type != DetailType::Buying && Item->HoldsRounds();
  SetText(AmmoText, hasRounds ? Numbers::Shortest(std::max(0.0f, Collector->Ammo)) : "");
}

void GUIItem::UpdateItem() {
  if (!Item) return;
  const std::string mark = upgradeMark();
  SetText(Name, Item->NameNow() + (mark.empty() ? "" : " " + mark));
  if (Icon) Icon->Shown = Item->Icon;
  if (ActiveIcon) ActiveIcon->Shown = activePicture();
}

void GUIItem::clear() {
  if (CooldownImg) CooldownImg->Amount = 0;
  if (Icon && CanHideIcon) Icon->object().Hide();
  if (DurabilityBar) DurabilityBar->object().Hide();
  showUnable(false);
  for (const Ref<Image>& active : {ActiveIcon, AlphaActive})
    if (active) active->object().Hide();
  for (const Ref<Label>& text : {ModText, DataText, Num, AmmoText, Price, Name, CooldownTime}) SetText(text, "");
  Show(Coin, false);
}

void GUIItem::showCooldown() {
  const float left = Collector && Type != DetailType::Buying ? std::max(0.0f, Collector->CooldownInUse) : 0;
  SetText(CooldownTime, isSkill() && left > 0 ? Str(static_cast<int>(left) + 1) : "");
  if (!CooldownImg) return;
  constexpr float kAlmostOver = 0.2f, kThin = 0.01f;
  const float share = left < kAlmostOver ? 0 : Ratio(left, Collector->CooldownInUseMax);
  CooldownImg->Amount = share < kThin ? 0 : share;
}

void GUIItem::showStack() {
  showIcons();
  if (ModText) ModText->SetText(Item->Mod.GetModText(Item->Type, Collector));
  SetText(DataText, Item->DataMax > 0 ? Numbers::Short(Collector->Data, 1) : "");
  if (DurabilityBar) {
    DurabilityBar->object().Show(Item->DurablitiyMax > 0 && Type != DetailType::Buying);
    DurabilityBar->Value = Collector->GetDurability();
    DurabilityBar->ValueMax = 1;
  }
  Collector->Num = std::max(0, Collector->Num);
  const bool isCounted = Item->Stack && Collector->Num > 1 && !isSkill() && Type != DetailType::Buying;
  SetText(Num, isCounted ? Str(Collector->Num) : "");
}

// A skill that is ready to act shows its other picture, or whom it would strike.
Picture GUIItem::activePicture() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player && player->CharacterPointAt ? player->CharacterPointAt->Icon : Item->ActiveIcon;
}

void GUIItem::showIcons() {
  const bool hasTwo = ActiveIcon && Item->ActiveIcon, isActive = hasTwo && Collector->ReadyToActive;
  if (ActiveIcon) {
    ActiveIcon->object().Show(isActive);
    ActiveIcon->Shown = activePicture();
  }
  if (AlphaActive) {
    AlphaActive->object().Show(Item->ShowActiveRing && (isActive || !hasTwo));
    if (const Ref<UiRect> ring = AlphaActive->Get<UiRect>()) ring->Size = Vec2(40, 40) * Collector->ActiveAlpha;
  }
  if (!Icon) return;
  Icon->object().Show(!isActive);
  Icon->SetEnabled(true);
  Icon->Shown = Item->Icon;
}

void GUIItem::showPrice() {
  if (!Price) return;
  Price->SetText("");
  Show(Coin, Collector && (Type == DetailType::Selling || Type == DetailType::Buying));
  if (isSkill()) {
    if (skilled && skilled->Aviarable && skilled->Level > 0) Price->SetText(Str(skilled->Level));
  } else if (Collector && Type == DetailType::Selling) {
    Price->SetText(Prices::Shown(Collector->GetSellPrice(true)) + " g.");
  } else if (Collector && Type == DetailType::Buying) {
    const int32_t price = Collector->GetBuyPrice();
    const Ref<CharacterInventory> bag = Played::Inventory();
    const bool canPay = !bag || bag->Money >= price;
    Price->Tint = *Color::Parse(canPay ? "#3C3C3C" : "#800a0e");
    if (ButtonOptions.size() > kBuy && !canPay) Show(ButtonOptions[kBuy], false);
    Price->SetText(Prices::Shown(price) + " g.");
  }
}

std::string GUIItem::upgradeMark() const {
  const bool isUpgraded = Item->CanUpgrade && Collector && Collector->Data > 0;
  return isUpgraded ? "+" + Numbers::Shortest(Collector->Data) : "";
}

void GUIItem::showName() {
  if (!Name || !Collector) return;
  std::string line = Item->NameNow();
  if (const std::string mark = upgradeMark(); !mark.empty()) line += " <color=#222222>" + mark + "</color>";
  if (!isSkill() && ShowSpaceUsed) {
    const bool isUnable = Unable && Unable->object().IsShown();
    line += Str(" : <color=", isUnable ? "#111111" : "#808080", "> ",
                Numbers::Fixed(Item->SpaceUsed * static_cast<float>(Collector->Num), 1), "</color>");
  }
  if (Quorvel.ShowDebugObj) line += " <color=red>" + Item->ItemKey + "</color>";
  Name->SetText(line);
}

// --- the looks of an option button

void GUIItemTypeOption::Show(int32_t index) {
  for (size_t i = 0; i < Button.size(); ++i) ::Show(Button[i], static_cast<int32_t>(i) == index);
}

void GUIItemTypeOption::enabled() {
  enum { kUsual, kLoot, kFood, kClothes, kHeld };
  const auto orUsual = [this](int32_t look) { return look < static_cast<int32_t>(Button.size()) ? look : kUsual; };
  switch (Type) {
    case EquipType::Loot:
      return Show(kLoot);
    case EquipType::Eatable:
      return Show(orUsual(kFood));
    case EquipType::None:
    case EquipType::Money:
    case EquipType::Bike:
    case EquipType::Pet:
    case EquipType::Hair:
      return;
    case EquipType::Skill:
    case EquipType::Gift:
    case EquipType::NPC:
      return Show(kUsual);
    case EquipType::PrimaryHandEquip:
    case EquipType::SecondaryHandEquip:
      return Show(orUsual(kHeld));
    default:
      return Show(orUsual(kClothes));
  }
}
