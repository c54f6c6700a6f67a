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
DESCRIBE(GUIEquipPanel, Component) { FIELDS(guiEquips, AttackNum, DefendNum) }

// --- slots

Ref<UiRect> GUIItemRows::copyOf(const Ref<UiRect>& original) const {
  const Ref<Object> copy = original && Canvas ? Object::Copy(original->object(), Canvas->object()) : nullptr;
  if (copy) copy->Show();
  return copy ? copy->Get<UiRect>() : nullptr;
}

// From left to right, then down.
void GUIItemRows::place(UiRect& row, size_t index) const {
  const Vec2 cell = row.Size + Vec2(Spacing, Spacing);
  const size_t columns = std::max(1, Columns);
  if (columns > 1) row.At.x = cell.x * static_cast<float>(index % columns);
  row.At.y = -(Spacing + cell.y * static_cast<float>(index / columns));
}

// Lists are rebuilt late in a frame, and must be whole in its picture.
static void refresh(GUIItem& slot) {
  slot.frame();
  slot.lateFrame();
}

void GUIItemRows::bind(size_t index) {
  GUIItem& slot = *slots_[index];
  const Row& row = rows_[index];
  place(*slot.Get<UiRect>(), index);
  if (slot.Collector != row.Stack) {
    // The slot now stands for something else than what its paper tells of.
    const Ref<GUIDetail> paper = Quorvel.HUD ? Quorvel.HUD->itemDetail : nullptr;
    if (paper && paper->IsShowing(slot)) paper->object().Hide();
    if (row.Stack->Item) slot.object().SetName("Slot_" + row.Stack->Item->ItemKey);
  }
  slot.Available = row.Available;
  slot.Type = row.Type;
  slot.SetupItem(row.Stack);
  if (slot.object().IsShown()) refresh(slot);
}

bool GUIItemRows::AddItemToRaw() {
  const Ref<UiRect> made = Item && Item->Get<GUIItem>() ? copyOf(Item) : nullptr;
  if (!made) return false;
  made->object().SetSiblingIndex(static_cast<int>(slots_.size()));  // a pad counts them so
  slots_.push_back(made->Get<GUIItem>());
  bind(slots_.size() - 1);
  return true;
}

bool GUIItemRows::AddItemBlankRaw() {
  const Ref<UiRect> blank = copyOf(ItemBlank);
  if (blank) blanks_.push_back(blank);
  return bool(blank);
}

Ref<GUIItem> GUIItemRows::slotAt(size_t index) {
  while (slots_.size() <= index && slots_.size() < rows_.size())
    if (!AddItemToRaw()) break;
  return index < slots_.size() ? slots_[index] : nullptr;
}

Ref<GUIItem> GUIItemRows::SlotOf(std::string_view key) {
  const auto row =
      std::ranges::find_if(rows_, [&](const Row& one) { return one.Stack->Item && one.Stack->Item->ItemKey == key; });
  return row == rows_.end() ? nullptr : slotAt(row - rows_.begin());
}

// --- the list

void GUIItemRows::showRows(std::vector<Row> rows) {
  rows_ = std::move(rows);
  for (; slots_.size() > rows_.size(); slots_.pop_back()) slots_.back()->object().Destroy();
  for (size_t i = 0; i < slots_.size(); ++i) bind(i);
  fitHeight();
  showSlots(0);
  fillWithBlanks();
}

int32_t GUIItemRows::lineCount() const {
  const int32_t columns = std::max(1, Columns);
  return (std::max(static_cast<int32_t>(rows_.size()), ShowSlot) + columns - 1) / columns;
}

void GUIItemRows::fitHeight() {
  if (!Item || !Canvas) return;
  const float height = (Item->Size.y + Spacing) * static_cast<float>(lineCount()) + Spacing;
  if (CanvasLoader)
    CanvasLoader->SetContentHeight(height);
  else
    Canvas->SetHeight(height);
}

void GUIItemRows::fillWithBlanks() {
  const size_t blanks = lineCount() * std::max(1, Columns) - rows_.size();
  while (blanks_.size() < blanks)
    if (!AddItemBlankRaw()) break;
  for (size_t i = 0; i < blanks_.size(); ++i) {
    blanks_[i]->object().Show(i < blanks);
    place(*blanks_[i], rows_.size() + i);
  }
}

// Keys and pads step onto the line beyond the edge, which then comes into sight.
void GUIItemRows::followScrolling() { showSlots(1); }

void GUIItemRows::showSlots(size_t linesBeyond) {
  constexpr size_t kMostNew = 14;  // in one frame: each may have a picture to fetch
  size_t first = 0, end = rows_.size();
  if (const Ref<UiRect> view = CanvasLoader ? CanvasLoader->Get<UiRect>() : nullptr; view && Canvas && Item) {
    const float top = (1 - CanvasLoader->Position().y) * std::max(0.0f, Canvas->Height() - view->Height());
    const auto lineAt = [&](float depth) {
      return static_cast<size_t>(depth / std::max(1.0f, Item->Size.y + Spacing));
    };
    const size_t columns = std::max(1, Columns);
    first = (lineAt(top) - std::min(lineAt(top), linesBeyond)) * columns;
    end = std::min({end, (lineAt(top + view->Height()) + 1 + linesBeyond) * columns, slots_.size() + kMostNew});
  }
  if (end > 0) slotAt(end - 1);
  for (size_t i = 0; i < slots_.size(); ++i) {
    const bool isNear = i >= first && i < end, wakes = isNear && !slots_[i]->object().IsShown();
    slots_[i]->object().Show(isNear);
    if (wakes) refresh(*slots_[i]);
  }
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
  Inventory = inv;
  Items = items;
  std::vector<Row> rows;
  for (const Ref<ItemData>& item : Items) {
    if (!item) continue;
    const ItemStack stack = std::make_shared<ItemCollector>();
    stack->Item = item;
    stack->Inventory = inv;
    rows.push_back({stack, true, Type});
  }
  showRows(std::move(rows));
}

void GUISpecificItemsLoader::frame() {
  followScrolling();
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
