#include "items/screens/gui_upgrade_item.h"

#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/ui/rows.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "hud/widgets/item_need_gui.h"
#include "hud/widgets/signs_and_switches.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"

RECORD(ItemUpgradeNeeded) { FIELDS(Item, Count) }
RECORD(ItemNeedList) { FIELDS(ItemsNeeded) }

DESCRIBE(GUIUpgradeItem, Component) {
  FIELDS(ColorPick, ColorResult, Made, MaximumLevelText, MaximumLevel, ItemsNeededs, BreakSounds, SoundForce,
         InsUsedSound, SoundSuccess, SoundFail, Items, Canvas, ItemNeed, CanvasUpgrading, UpgradeButton, BackButton,
         CloseButton, UpgradeViewPort, NormalViewPort, EmptyNote, RateText, INSNumText, INSItem, ChosenItem,
         ColorUpgraded, ItemsScroll, CallBackAfterFinished)
  METHODS(OpenUpgrade, Upgrade, Back, Close, OpenColorPicker, CloseColorPicker, GetINSDetail)
}
DESCRIBE(GUIItemUpgrade, Component) {
  FIELDS(Icon, Name, ItemGUI, ButtonColor, PassedIcon, NotPassIcon, JoySelected, Visible)
  METHODS(Upgrading, GetDetail)
}
DESCRIBE(ColorPicker, Component) {
  FIELDS(Result, Upgrader, RSlide, GSlide, BSlide)
  METHODS(OnSelectColor)
}

static bool holdsAll(const std::vector<ItemUpgradeNeeded>& needs) {
  return std::ranges::all_of(needs,
                             [](const auto& need) { return !need.Item || Played::Holds(need.Item) >= need.Count; });
}

template <class ItemOrStack>
static void explainItem(const Ref<GUIItem>& slot, const ItemOrStack& item) {
  if (!slot || !Quorvel.HUD || !Quorvel.HUD->itemDetail) return;
  slot->SetupItem(item);
  slot->Type = DetailType::None;
  Quorvel.HUD->itemDetail->ShowDetail(slot);
}

// --- the two views

void GUIUpgradeItem::enabled() {
  Upgrading = false;
  OpenUpgrade();
  if (!ColorPick) return;
  ColorPick->Upgrader = this;
  ColorPick->object().Hide();
}

void GUIUpgradeItem::OpenUpgrade() {
  Show(UpgradeViewPort, Upgrading);
  Show(NormalViewPort, !Upgrading);
  if (Upgrading)
    listMaterials();
  else
    listItems();
  frame();
}

void GUIUpgradeItem::listItems() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!Canvas || !bag) return;
  std::vector<ItemStack> stacks = bag->Items;
  std::erase_if(stacks, [&](const ItemStack& stack) {
    return !stack || !stack->Item || !stack->Item->CanUpgrade || stack->Data >= static_cast<float>(MaximumLevel);
  });
  GUIUpgradeItems = Rows::Build(Canvas->object(), Items, stacks, [&](GUIItemUpgrade& row, const ItemStack& stack) {
    row.object().SetName("Forge_" + stack->Item->ItemKey);
    row.MyItem = stack;
    row.Upgrader = this;
    if (row.Visible && NormalViewPort) row.Visible->CanvasInside = NormalViewPort->Get<UiRect>();
  });
  Show(EmptyNote, stacks.empty());
}

const std::vector<ItemUpgradeNeeded>& GUIUpgradeItem::materials() const {
  static const std::vector<ItemUpgradeNeeded> kNothing;
  if (!ItemUpgrading || ItemsNeededs.empty()) return kNothing;
  const int last = std::min(kLevelsPriced, static_cast<int>(ItemsNeededs.size())) - 1;
  return ItemsNeededs[std::clamp(Numbers::ToInt(ItemUpgrading->Data), 0, last)].ItemsNeeded;
}

void GUIUpgradeItem::listMaterials() {
  if (ChosenItem) ChosenItem->SetupItem(ItemUpgrading);
  if (!CanvasUpgrading) return;
  itemNeeds = Rows::Build(CanvasUpgrading->object(), ItemNeed, materials(),
                          [](ItemNeedGUI& row, const ItemUpgradeNeeded& need) {
                            row.Item = {need.Item, need.Count};
                          });
}

void GUIUpgradeItem::frame() {
  if (ColorResult) ColorResult->Tint = ColorUpgraded;
  SetText(MaximumLevelText, Str(Tr("Maximum Level ", "ระดับสูงสุด "), "+", MaximumLevel));
  if (INSNumText) {
    const int cards = Played::Holds(Quorvel.GetItemByKey("INS"));
    INSNumText->SetText(Str(cards));
    INSNumText->Tint = cards > 0 ? Colors::White : Colors::Red;
  }
  Show(BackButton, Upgrading);
  Show(CloseButton, !Upgrading);
  Show(UpgradeButton, Upgrading && canUpgrade());
  const std::string chance = Numbers::Short(std::clamp(SuccessChance(), 0.0f, 100.0f), 2);
  SetText(RateText, Upgrading && ItemUpgrading ? Tr("Success chances : ", "โอกาสสำเร็จ : ") + chance + "%" : "");
}

// --- choosing

bool GUIUpgradeItem::IsReadyForge(const ItemStack& stack) const {
  const int level = stack ? std::max(0, Numbers::ToInt(stack->Data)) : 0;
  return level >= std::ssize(ItemsNeededs) || holdsAll(ItemsNeededs[level].ItemsNeeded);
}

void GUIUpgradeItem::SelectUpgrade(const ItemStack& stack) {
  Quorvel.PlayButtonSound(false, "SelectUpgrade");
  if (!stack || !stack->Item) return;
  if (!Ext::Has(Kinds::Get().AskedBeforeForging, stack->Item->ItemKey)) return choose(stack);
  if (!Quorvel.HUD || !Quorvel.HUD->PopUp) return;
  Quorvel.HUD->PopUp->Asking(
      Tr("Are you sure? If it breaks,\nyou won't get it again.", "คุณต้องการตีบวกสิ่งนี้จริงๆหรอ? ถ้าแหกคุณจะไม่ได้มันอีกแล้วนะ"),
      [self = Ref<GUIUpgradeItem>(this), stack] {
        if (self) self->choose(stack);
      });
}

void GUIUpgradeItem::choose(const ItemStack& stack) {
  ItemUpgrading = stack;
  Upgrading = true;
  OpenUpgrade();
}

void GUIUpgradeItem::Back() {
  Quorvel.PlayButtonSound(false, "Back");
  Upgrading = false;
  OpenUpgrade();
}

void GUIUpgradeItem::Close() {
  if (Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
  Quorvel.PlayButtonSound(false, "Close");
}

// --- forging

float GUIUpgradeItem::SuccessChance() const {
  if (!ItemUpgrading) return 100;
  const Ref<CharacterInventory> bag = Played::Inventory();
  const float skill = Made && bag ? bag->SkilledValue.SkilledOwnUpgradeChance : 0;
  return 100 - (10 * ItemUpgrading->Data - 10) * (1 - skill);
}

bool GUIUpgradeItem::canUpgrade() const {
  const Ref<CharacterInventory> bag = Played::Inventory();
  return bag && ItemUpgrading && ItemUpgrading->Item && std::ranges::count(bag->Items, ItemUpgrading) > 0 &&
         holdsAll(materials());
}

void GUIUpgradeItem::Upgrade() {
  constexpr float kWork = 2;  // seconds
  if (!Upgrading || !canUpgrade() || !Quorvel.gameData) return;
  CharacterInventory& bag = *Played::Inventory();
  if (Made) bag.SetCooldown("BUSINESS1");
  for (const ItemUpgradeNeeded& need : materials())
    if (need.Item) bag.RemoveItemByItemKey(need.Item->ItemKey, need.Count);
  if (Quorvel.HUD) Quorvel.HUD->ShowLoaderBar(kWork);
  Quorvel.Play2DSound(Chance::Pick(SoundForce));
  Log::Info("Upgraded! <color=yello>", ItemUpgrading->Item->Name, "</color>");
  Quorvel.gameData->UpgradeItem(ItemUpgrading, kWork, SuccessChance(), this);
  if (!CallBackAfterFinished.empty()) bag.object().SendUpward(CallBackAfterFinished);
  Quorvel.GenerateNewSaveID();
  Upgrading = false;
  Close();
}

// --- colour and insurance

void GUIUpgradeItem::OpenColorPicker() {
  if (ColorPick) ColorPick->object().Show();
  Quorvel.PlayButtonSound(false, "OpenColorPicker");
}

void GUIUpgradeItem::CloseColorPicker() {
  if (ColorPick) ColorPick->object().Hide();
  Quorvel.PlayButtonSound(false, "CloseColorPicker");
}

void GUIUpgradeItem::GetINSDetail() { explainItem(INSItem, Quorvel.GetItemByKey("INS")); }

void ColorPicker::OnSelectColor() {
  if (!Result || !Upgrader || !RSlide || !GSlide || !BSlide) return;
  Upgrader->ColorUpgraded = Result->Tint = Color(RSlide->Value, GSlide->Value, BSlide->Value);
}

// --- one row of the list

void GUIItemUpgrade::Upgrading() {
  if (Upgrader) Upgrader->SelectUpgrade(MyItem);
}

void GUIItemUpgrade::GetDetail() {
  Quorvel.PreviewingItem = true;
  if (MyItem) explainItem(ItemGUI, MyItem);
}

void GUIItemUpgrade::disabled() { Quorvel.PreviewingItem = false; }

void GUIItemUpgrade::frame() {
  if (!MyItem || !MyItem->Item) return;
  if (Icon) Icon->Shown = MyItem->Item->Icon;
  SetText(Name, MyItem->Item->NameNow() + (MyItem->Data > 0 ? "+" + Numbers::Shortest(MyItem->Data) : ""));
  if (ItemGUI) ItemGUI->SetupItem(MyItem);
}

void GUIItemUpgrade::lateFrame() {
  Show(JoySelected, IsSelected);
  if (!PassedIcon || !NotPassIcon || !Upgrader) return;
  const bool isReady = Upgrader->IsReadyForge(MyItem);
  PassedIcon->Show(isReady);
  NotPassIcon->Show(!isReady);
  for (const Ref<Image>& image : ButtonColor)
    if (image) image->Tint = isReady ? Color(0.3359382f, 0.9622642f, 0) : Colors::Grey;
}
