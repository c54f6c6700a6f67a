#include <algorithm>
#include <cmath>

#include "core/quorvel.h"
#include "hud/player_hud.h"
#include "items/character_inventory.h"
#include "items/item_data.h"
#include "items/item_equip.h"
#include "items/played.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"

DESCRIBE(GUIItemRows, Component){
    FIELDS(Type, Inventory, Canvas, Item, ItemBlank, Spacing, Columns, ShowSlot, CanvasLoader)
        METHODS(CloseInventory)} DESCRIBE(GUISpecificItemsLoader,
                                          GUIItemRows){FIELDS(Items, MoneyVar)} DESCRIBE(GUIEquipPanel, Component) {
  FIELDS(guiEquips, AttackNum, DefendNum)
}

void GUIItemRows::clearRows() {
  numRaw = 0;
  if (Canvas) Canvas->object().DestroyChildren();
}

// The next free place, from left to right and then down.
Ref<UiRect> GUIItemRows::place(const Ref<UiRect>& original) {
  if (!original || !Canvas) return {};
  const Ref<Object> copy = Object::Copy(original->object(), Canvas->object());
  const Ref<UiRect> rect = copy ? copy->Get<UiRect>() : Ref<UiRect>();
  if (!rect) return {};
  copy->Show();
  const Vec2 cell = original->Size + Vec2(Spacing, Spacing);
  const int32_t columns = std::max(1, Columns);
  rect->At = {columns > 1 ? cell.x * static_cast<float>(numRaw % columns) : original->At.x,
              -(Spacing + cell.y * static_cast<float>(numRaw / columns))};
  ++numRaw;
  const float lines = std::ceil(static_cast<float>(numRaw) / static_cast<float>(columns));
  const float height = cell.y * lines + Spacing;
  if (CanvasLoader)
    CanvasLoader->SetContentHeight(height);
  else
    Canvas->SetHeight(height);
  return rect;
}

Ref<GUIItem> GUIItemRows::addRow(const ItemStack& stack, bool available, DetailType type) {
  const Ref<UiRect> row = place(Item);
  const Ref<GUIItem> slot = row ? row->Get<GUIItem>() : Ref<GUIItem>();
  if (!slot) return {};
  slot->Collector = stack;
  slot->Available = available;
  slot->Type = type;
  slot->SetupItem(stack);
  slot->frame();  // lists are rebuilt late in a frame, and must be whole in its picture
  slot->lateFrame();
  return slot;
}

void GUIItemRows::addBlankRows() {
  if (ItemBlank)
    while (numRaw < ShowSlot && place(ItemBlank)) {
    }
}

void GUIItemRows::CloseInventory() {
  Quorvel.ClearOption();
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
  clearRows();
  Inventory = inv;
  Items = items;
  for (const Ref<ItemData>& item : Items) {
    const ItemStack stack = std::make_shared<ItemCollector>();
    stack->Item = item;
    stack->Inventory = inv;
    addRow(stack, true, Type);
  }
  addBlankRows();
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
    if (guiEquips[i] && bag->ItemEquipment[i]) guiEquips[i]->SetupItem(bag->ItemEquipment[i]->Collector);
}
