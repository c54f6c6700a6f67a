#include "items/screens/gui_detail.h"

#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/time/clock.h"
#include "engine/ui/key_focus.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "hud/widgets/paragraph_text.h"
#include "items/definitions/item_data.h"
#include "items/definitions/prices.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_item.h"
#include "skills/skill_manager.h"

DESCRIBE(GUIDetail, Component) {
  FIELDS(ItemShow, BigIcon, Name, Description, OptionMod, Price, Weight, AmmoText, Costs, ManaUse, HealthUse, MoneyUse,
         CoolDownText, CanAnywhere, ContentFrame, DetailScrollRect, ButtonOptions, AddShortcut, BuyBT, DropButton,
         WishButton, EatButton, RaiseButton, PausedButton, Paragraph, ShortcutTips)
  METHODS(Use, Equip, UnEquip, Buy, Sell, Drop, Transfer, Give, Move, DirectEat, UpgradeSkill, GetCanUseOnPause,
          AddShortCut, CloseGUI, Close, CloseDetail)
  METHOD(Favorite)
}

// --- opening

void GUIDetail::ShowDetail(Ref<GUIItem> item) {
  ItemShow = item;
  if (!item || !item->Item) return;
  open();
  showOption(item->Type, false);
}

void GUIDetail::ShowDetail(Ref<GUIItem> item, DetailType type, bool moneyLeft) {
  ItemShow = item;
  if (!item) return;
  open();
  showOption(type, moneyLeft);
}

void GUIDetail::ShowDetail(Ref<GUIItem> itemShow, Ref<ItemData> item, DetailType type) {
  if (!ItemShow || !itemShow) return;
  ItemShow = itemShow;
  ItemShow->Item = item;
  open();
  showOption(type, false);
}

void GUIDetail::open() {
  object().Show();
  if (begun_ != ItemShow->Item || begunStack_ != ItemShow->Collector) begin();  // it was open with another one
}

void GUIDetail::ShowDetailOnPause(Ref<GUIItem> item) {
  if (!item || !item->Item || !item->skilled || item->skilled->CanUseOnPause || !Quorvel.HUD || !Quorvel.HUD->PopUp)
    return;
  Quorvel.HUD->PopUp->JustShow(Tr("<size=25>Can't use on paused!</size> \nNeed to attach to 'hotkey bar'",
                                  "<size=25>ไม่สามารถใช้ได้หากเกมหยุด!</size>\nจำเป็นต้องเพิ่มในช่อง'ทางลัด'ก่อนถึงจะใช้ได้"),
                               item->Item->Icon);
}

bool GUIDetail::IsShowing(const GUIItem& slot) const { return object().IsActive() && ItemShow.get() == &slot; }

void GUIDetail::LeadKeysToButton() const {
  for (const Ref<Object>& button : {ButtonOf(ItemShow->Type), PausedButton, DropButton})
    if (button && button->IsActive()) return KeyFocus::Lead(button->Get<Control>());
}

void GUIDetail::enabled() { begin(); }

void GUIDetail::begin() {
  begun_ = ItemShow ? ItemShow->Item : nullptr;
  begunStack_ = ItemShow ? ItemShow->Collector : nullptr;
  Show(CanAnywhere ? Ref<Object>(CanAnywhere->object()) : nullptr, false);
  anywhereTimeTmp_ = 0;
  updated_ = false;
  if (Paragraph && Paragraph->IsActiveAndEnabled()) Paragraph->Begin();
  if (DetailScrollRect) DetailScrollRect->SetPosition({0, 1});
  if (BigIcon) BigIcon->Tint.a = 0;
}

// --- the buttons

Ref<Object> GUIDetail::ButtonOf(DetailType type) const {
  static constexpr std::pair<DetailType, size_t> kButtons[] = {
      {DetailType::OnInventory, 0}, {DetailType::OnEquiped, 1},   {DetailType::Buying, 2},
      {DetailType::Selling, 3},     {DetailType::Transfer, 4},    {DetailType::Skill, 6},
      {DetailType::GiveToNPC, 7},   {DetailType::Information, 8}, {DetailType::MoveToRepair, 5},
      {DetailType::GiveWeapon, 7}};
  if (ButtonOptions.size() <= 6) return {};
  for (const auto& [mode, index] : kButtons)
    if (mode == type && index < ButtonOptions.size()) return ButtonOptions[index];
  return {};
}

void GUIDetail::showOption(DetailType type, bool moneyLeft) {
  for (const Ref<Object>& button : ButtonOptions) {
    if (!button) continue;
    button->Hide();
    if (Ref<GUIItemTypeOption> look = button->Get<GUIItemTypeOption>(); look && ItemShow->Item)
      look->Type = ItemShow->Item->Type;
  }
  const bool isOnlyCarried = ItemShow->Item && ItemShow->Item->Type == EquipType::Loot;
  Show(ButtonOf(type), type != DetailType::OnInventory || !isOnlyCarried);
  Show(PausedButton, false);
  Show(DropButton, type == DetailType::OnInventory);
  Show(WishButton, type == DetailType::Buying);
  Show(EatButton, type == DetailType::Transfer && ItemShow->IsCanUse() && ItemShow->Item->Type == EquipType::Eatable);
  showPrice(type, moneyLeft);
}

void GUIDetail::showPrice(DetailType type, bool moneyLeft) {
  showsLack_ = moneyLeft;
  if (!Price) return;
  std::optional<int32_t> price;
  if (ItemShow->Collector)
    price = ItemShow->Collector->GetPrice(type);
  else if (moneyLeft && Quorvel.HUD)  // a wish is no stack
    price = Quorvel.HUD->WishPrice();
  Price->SetText("");
  Price->object().Show(bool(price));
  if (!price) return;
  const int32_t cost = price.value_or(0);
  std::string text = Prices::Shown(cost);
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (const int32_t missing = bag ? cost - bag->Money : 0; moneyLeft && missing > 0)
    text += " <color=red>-" + Prices::Shown(missing) + "</color>";
  Price->SetText(text);
}

void GUIDetail::showShortcut(bool show) { ShowAll(AddShortcut, show); }

// --- each frame

void GUIDetail::frame() {
  if (!ItemShow || !ItemShow->Item) return object().Hide();
  const ItemData& item = *ItemShow->Item;
  if (ItemShow->Type == DetailType::Skill) {
    showSkill();
  } else {
    for (const Ref<Label>& cost : {ManaUse, HealthUse, MoneyUse})
      if (cost) cost->object().Hide();
    if (Price && ItemShow->Type != DetailType::Information && !showsLack_)
      Price->object().Show(Quorvel.CurrentTalked && !Price->Text.empty());
    Show(Costs, false);
    const ItemStack& stack = ItemShow->Collector;
    showShortcut(stack && stack->Inventory == Played::Inventory());
  }
  Show(RaiseButton, ItemShow->CanBeRaised());
  if (BigIcon) {
    constexpr float kFadeIn = 0.1f;
    BigIcon->Shown = item.Icon;
    BigIcon->Tint = Lerp(BigIcon->Tint, Colors::White, kFadeIn);
  }
  describe();
  const Ref<CharacterInventory> bag = Played::Inventory();
  Show(BuyBT, BuyBT && bag &&
                  bag->Money >= Prices::Buying(ItemShow->Item,
                                               ItemShow->Collector ? ItemShow->Collector->Inventory : nullptr, bag, 1));
}

void GUIDetail::showSkill() {
  if (!updated_) Log::Info("Skill On <color=yellow>GUI</color> Detail");
  const std::shared_ptr<SkillData> skill = SkillManager::Find(ItemShow->Item->ItemKey);
  if (!skill) return;
  ShowCooldown(*skill);
  if (CanAnywhere) {
    anywhereTimeTmp_ += Clock::FrameTime();
    CanAnywhere->object().Show(anywhereTimeTmp_ >= 1 && skill->IsAnywhere && skill->CanUseOnPause);
    CanAnywhere->SetText(skill->NeedSky ? Tr("<color=grey>Need Outside</color>", "<color=grey>ต้องอยู่กลางแจ้ง</color>")
                                        : Tr("Anywhere", "ใชัได้ทุกที่"));
  }
  if (Price) Price->object().Hide();
  showCosts(*skill);
  const bool isOpen = skill->Aviarable && skill->IsActive && skill->Level > 0, isPressed = isOpen && skill->CanPress;
  const bool waits = !skill->CanUseOnPause && Quorvel.TimeScale < 1;
  Show(ButtonOf(DetailType::Skill), isPressed && !waits);
  Show(PausedButton, isPressed && waits);
  showShortcut(isOpen);
}

void GUIDetail::ShowCooldown(const SkillData& skill) {
  if (!CoolDownText) return;
  CoolDownText->object().Show(skill.IsActive && skill.Level > 0);
  CoolDownText->SetText(Numbers::Shortest(skill.GetCooldown()) + " s");
}

void GUIDetail::showCosts(const SkillData& skill) {
  const auto write = [](const Ref<Label>& label, int64_t cost, const char* sign) {
    if (!label) return;
    label->object().Show(cost != 0);
    label->SetText(cost != 0 ? sign + Numbers::Grouped(cost) : "");
  };
  write(HealthUse, std::min(0, Numbers::ToInt(skill.GetHealthCost())), "");  // what heals is no cost
  write(MoneyUse, Numbers::ToInt(skill.GetMoneyCost()), "-");
  write(ManaUse, Numbers::ToInt(std::max(0.0f, skill.GetEnergyCost())), "");
  Show(Costs, skill.Level > 0);
}

// --- the texts

void GUIDetail::describe() {
  const ItemData& item = *ItemShow->Item;
  const ItemStack& stack = ItemShow->Collector;
  std::string mark;
  if (item.CanUpgrade && stack && stack->Data > 0) {
    mark = "+" + Numbers::Shortest(stack->Data);
    if (const auto color = stack->UpgradeColor()) mark = "<color=#" + color->Hex() + ">" + mark + "</color>";
  }
  SetText(Name, item.NameNow() + mark);
  const bool isWeightless = item.SpaceUsed == 0 || ItemShow->Type == DetailType::Skill;
  SetText(Weight, isWeightless ? "" : Numbers::Shortest(item.SpaceUsed));
  if (Weight) Weight->object().Show(!isWeightless);
  SetText(AmmoText, stack && item.HoldsRounds() ? Numbers::Shortest(stack->Ammo) : "");
  if (OptionMod) OptionMod->SetText(statsText());
  if (!std::exchange(updated_, true)) SetText(Description, descriptionText());
}

// The stats follow the story, as a paragraph of their own where the thing has one.
std::string GUIDetail::descriptionText() const {
  const std::string stats = Texts::Replace(statsText(), "<br>", "\n");
  if (stats.empty()) return storyText();
  return storyText() + (Paragraph && ParagraphText::Splits(ItemShow->Item->Type) ? Paragraph->ItemMark : "\n") + stats;
}

// Lines are broken by "<br>" alone; those typed into the table are not meant.
std::string GUIDetail::storyText() const {
  const ItemData& item = *ItemShow->Item;
  const std::string story = IsEnglish() && !item.DescriptionENG.empty() ? item.DescriptionENG : item.Description;
  return Texts::Replace(Texts::Replace(story, "\n", ""), "<br>", "\n");
}

std::string GUIDetail::buildNeeds() const {
  std::string text;
  for (const ItemNeedBuildText& need : ItemShow->Item->BuildNeeds)
    if (need.ItemNeeded) text += Str(need.ItemNeeded->NameNow(), " : <b><color=green>", need.Number, "</color></b>\n");
  return text;
}

// What it gives, and what building it needs.
std::string GUIDetail::statsText() const {
  const std::string stats = ItemShow->Item->Mod.GetModText(ItemShow->Item->Type, ItemShow->Collector);
  return Texts::Trim(Texts::Trim(stats) + "\n" + buildNeeds());
}

// --- what the buttons do: the slot acts, and the panel closes

void GUIDetail::act(void (GUIItem::*action)()) {
  if (GUIItem* slot = ItemShow.get()) (slot->*action)();
  object().Hide();
}

void GUIDetail::Use() { act(&GUIItem::Use); }
void GUIDetail::Equip() { act(&GUIItem::Equip); }
void GUIDetail::UnEquip() { act(&GUIItem::UnEquip); }
void GUIDetail::Sell() { act(&GUIItem::Sell); }
void GUIDetail::Move() { act(&GUIItem::Move); }
void GUIDetail::DirectEat() { act(&GUIItem::DirectEat); }
void GUIDetail::Buy() {
  if (ItemShow) act(&GUIItem::Buy);
}
void GUIDetail::Drop() {
  act(&GUIItem::Drop);
  Quorvel.PlayButtonSound(false, "Drop");
}
void GUIDetail::Transfer() {
  act(&GUIItem::Transfer);
  Quorvel.PlayButtonSound(false, "Transfer");
}
void GUIDetail::Give() {
  Log::Info("Give");
  if (ItemShow) ItemShow->GiveNPC();
}
void GUIDetail::GetCanUseOnPause() {
  if (ItemShow) ItemShow->GetCanUseOnPause();
}
// It stays open, for there may be more points to spend.
void GUIDetail::UpgradeSkill() {
  if (!ItemShow) return;
  ItemShow->UpgradeSkill();
  begin();
}

void GUIDetail::Favorite() { Favorite(ItemShow ? ItemShow->Item : nullptr); }
void GUIDetail::Favorite(Ref<ItemData> item) {
  Quorvel.PlayButtonSound(false, "Favorite");
  if (!item || !Quorvel.HUD) return;
  Quorvel.HUD->SetFavoriteThing(item);
  object().Hide();
}

void GUIDetail::AddShortCut() {
  if (ItemShow && Quorvel.HUD && Quorvel.HUD->shortcuts) Quorvel.HUD->shortcuts->AddShortCut(ItemShow);
  object().Hide();
  Quorvel.PlayButtonSound(false, "AddShortCut");
}

void GUIDetail::CloseGUI() {
  Close();
  Quorvel.PlayButtonSound(false, "CloseGUI");
}
void GUIDetail::Close() { ItemShow = {}; }
void GUIDetail::CloseDetail() {
  Log::Info("Close Detail");
  object().Hide();
}
