#include <algorithm>

#include "core/quorvel.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"

DESCRIBE(GUIItemRows, Component) {
  FIELDS(Type, Inventory, Canvas, Item, ItemBlank, Spacing, Columns, ShowSlot, CanvasLoader)
  METHODS(CloseInventory)
}
DESCRIBE(GUISpecificItemsLoader, GUIItemRows) { FIELDS(Items, MoneyVar) }
DESCRIBE(GUIEquip, Component) {}
DESCRIBE(GUIEquipPanel, Component) { FIELDS(guiEquips, AttackNum, DefendNum) }

void GUIItemRows::beginRows() { used_ = 0; }

Ref<UiRect> GUIItemRows::copyOf(const Ref<UiRect>& original) const {
  const Ref<Object> copy = original && Canvas ? Object::Copy(original->object(), Canvas->object()) : Ref<Object>();
  if (copy) copy->Show();
  return copy ? copy->Get<UiRect>() : Ref<UiRect>();
}

// From left to right, then down.
void GUIItemRows::place(UiRect& row, int32_t index) const {
  const Vec2 cell = row.Size + Vec2(Spacing, Spacing);
  if (Columns > 1) row.At.x = cell.x * static_cast<float>(index % Columns);
  row.At.y = -(Spacing + cell.y * static_cast<float>(index / std::max(1, Columns)));
}

Ref<GUIItem> GUIItemRows::addRow(const ItemStack& stack, bool available, DetailType type) {
  if (used_ == slots_.size()) {
    const Ref<UiRect> row = copyOf(Item);
    const Ref<GUIItem> made = row ? row->Get<GUIItem>() : Ref<GUIItem>();
    if (!made) return {};
    slots_.push_back(made);
  }
  const Ref<GUIItem> slot = slots_[used_];
  place(*slot->Get<UiRect>(), static_cast<int32_t>(used_++));
  if (slot->Collector != stack) {
    // The slot now stands for something else than what its paper tells of.
    const Ref<GUIDetail> paper = Quorvel.HUD ? Quorvel.HUD->itemDetail : Ref<GUIDetail>();
    if (paper && paper->IsShowing(*slot)) paper->object().Hide();
    slot->object().SetName("Slot_" + stack->Item->ItemKey);
  }
  slot->Available = available;
  slot->Type = type;
  slot->SetupItem(stack);
  slot->frame();  // lists are rebuilt late in a frame, and must be whole in its picture
  slot->lateFrame();
  return slot;
}

void GUIItemRows::endRows() {
  for (size_t i = used_; i < slots_.size(); ++i)
    if (slots_[i]) slots_[i]->object().Destroy();
  slots_.resize(used_);

  const int32_t filled = static_cast<int32_t>(used_);
  const size_t blanks = static_cast<size_t>(std::max(0, ShowSlot - filled));
  while (blanks_.size() < blanks) {
    const Ref<UiRect> blank = copyOf(ItemBlank);
    if (!blank) break;
    blanks_.push_back(blank);
  }
  for (size_t i = 0; i < blanks_.size(); ++i) {
    blanks_[i]->object().Show(i < blanks);
    place(*blanks_[i], filled + static_cast<int32_t>(i));
  }

  if (!Item || !Canvas) return;
  const int32_t columns = std::max(1, Columns), lines = (std::max(filled, ShowSlot) + columns - 1) / columns;
  const float height = (Item->Size.y + Spacing) * static_cast<float>(lines) + Spacing;
  if (CanvasLoader)
    CanvasLoader->SetContentHeight(height);
  else
    Canvas->SetHeight(height);
}

void GUIItemRows::CloseInventory() {
  if (Quorvel.HUD) Quorvel.HUD->ClearOptionGUI();
  Run(closeDelayed());
}

Routine GUIItemRows::closeDelayed() {
  co_await Seconds(0);
  Quorvel.IndexShow = -1;
  Quorvel.PlayButtonSound(false, "closeInventoryDelay");
  if (!Quorvel.HUD) co_return;
  if (Quorvel.IsFocusedPlayer())
    Quorvel.HUD->CloseAll();
  else
    Quorvel.HUD->NPCCloseAll();
}

// --- chosen things of a shop

void GUISpecificItemsLoader::SetupItems(const std::vector<Ref<ItemData>>& items, Ref<CharacterInventory> inv) {
  beginRows();
  Inventory = inv;
  Items = items;
  for (const Ref<ItemData>& item : Items) {
    if (!item) continue;
    const ItemStack stack = std::make_shared<ItemCollector>();
    stack->Item = item;
    stack->Inventory = inv;
    addRow(stack, true, Type);
  }
  endRows();
}

void GUISpecificItemsLoader::frame() {
  if (const Ref<CharacterInventory> bag = Played::Inventory()) SetText(MoneyVar, Numbers::Grouped(bag->Money));
}

// --- what the player wears

void GUIEquipPanel::frame() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag) return;
  SetText(AttackNum, Numbers::Short(bag->DamageAll, 1));
  SetText(DefendNum, Numbers::Short(bag->DefendAll, 1));
  for (size_t i = 0; i < std::min(guiEquips.size(), bag->ItemEquipment.size()); ++i)
    if (guiEquips[i] && bag->ItemEquipment[i]) {
      guiEquips[i]->Collector = bag->ItemEquipment[i]->Collector;
      guiEquips[i]->Item = bag->ItemEquipment[i]->Item();
    }
}
