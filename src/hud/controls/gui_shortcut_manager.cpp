#include "hud/controls/gui_shortcut_manager.h"

#include "core/quorvel.h"
#include "hud/controls/keep_old_shotcut.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_item.h"

DESCRIBE(GUIShortcutManager, Component) {
  FIELDS(OldShortcuts, Shortcuts)
  METHODS(AddShortCut, RemoveShortcutGUI, UseShortcut, ClearSlot, ApplyShortCutData, SaveShortcutKey,
          RemoveSaveShortcutKey, UseSlot, EmptySlot)
  METHOD(RemoveShortCut, const std::string&)
}

static bool areOptionsDrawn() { return Quorvel.HUD && Quorvel.HUD->IsDrawOptions; }
static bool isTaken(const Ref<GUIItem>& slot) { return slot && slot->Collector && slot->Collector->Item; }

void GUIShortcutManager::created() {
  for (const Ref<GUIItem>& slot : Shortcuts)
    if (slot && !slot->Collector) slot->Collector = std::make_shared<ItemCollector>();
}

Ref<GUIItem> GUIShortcutManager::Slot(int index) const {
  return index >= 0 && index < std::ssize(Shortcuts) ? Shortcuts[static_cast<size_t>(index)] : nullptr;
}

int GUIShortcutManager::slotShowing(const ItemStack& stack) const {
  for (int i = 0; i < std::ssize(Shortcuts); ++i)
    if (isTaken(Slot(i)) && Slot(i)->Collector == stack) return i;
  return -1;
}

int GUIShortcutManager::firstFreeSlot() const {
  for (int i = 0; i < std::ssize(Shortcuts); ++i)
    if (Slot(i) && !isTaken(Slot(i))) return i;
  return -1;
}

// --- filling

void GUIShortcutManager::fill(int index, const ItemStack& stack) {
  if (!Slot(index) || isTaken(Slot(index))) return;
  Slot(index)->SetupItem(stack);
  ++updateCount;
}

void GUIShortcutManager::AddShortCut(Ref<GUIItem> item) {
  if (!item) return;
  int index = slotShowing(item->Collector);
  if (index < 0) index = firstFreeSlot();
  if (index < 0) return;
  fill(index, item->Collector);
  SaveShortcutKey(index);
}

void GUIShortcutManager::AddShortCutByItemData(Ref<ItemData> item, int index) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!item || !bag) return;
  const ItemStack stack = bag->GetCollector(item->ItemKey);
  if (index >= 0)
    fill(index, stack);
  else if (slotShowing(stack) < 0)
    fill(firstFreeSlot(), stack);
}

// --- emptying

void GUIShortcutManager::RemoveShortCut(const std::string& key) {
  if (areOptionsDrawn()) return;
  for (const Ref<GUIItem>& slot : Shortcuts) {
    if (!slot || !slot->Item || slot->Item->ItemKey != key) continue;
    slot->Item = {};
    ++updateCount;
  }
}

void GUIShortcutManager::RemoveShortCut(Ref<GUIItem> item) {
  if (!item || areOptionsDrawn()) return;
  if (!item->Collector || item->Collector->Item) item->Collector = std::make_shared<ItemCollector>();
  item->Item = {};
  ++updateCount;
}

void GUIShortcutManager::RemoveShortcutGUI(Ref<GUIItem> item) {
  if (!item || !Quorvel.HUD || areOptionsDrawn()) return;
  item->RemoveShortcut();
  RemoveShortCut(item);
  Quorvel.PlayButtonSound(false, "RemoveShortcutGUI");
}

void GUIShortcutManager::EmptySlot(int index) {
  const bool isRemembered = OldShortcuts && OldShortcuts->Remembers(index);
  if (areOptionsDrawn() || (!isTaken(Slot(index)) && !isRemembered)) return;
  RemoveShortcutGUI(Slot(index));
  RemoveSaveShortcutKey(index);
}

void GUIShortcutManager::ClearSlot() {
  for (const Ref<GUIItem>& slot : Shortcuts)
    if (slot) slot->Item = {};
  ++updateCount;
}

// --- using, remembering

void GUIShortcutManager::UseShortcut(Ref<GUIItem> item) {
  if (!item || areOptionsDrawn()) return;
  Quorvel.PlayClickSound(true);
  if (item->Item) item->Use();
}

void GUIShortcutManager::SaveShortcutKey(int index) {
  if (OldShortcuts) OldShortcuts->SaveNewShotcutKey(index);
}

void GUIShortcutManager::RemoveSaveShortcutKey(int index) {
  if (!OldShortcuts) return;
  Log::Info("Save <color=yellow>Shortcuts</color>");
  OldShortcuts->RemoveShotcutKey(index);
}

// Empties the slots whose stack is used up, and those that show the same stack as the slot before them.
void GUIShortcutManager::frame() {
  for (const Ref<GUIItem>& slot : Shortcuts) {
    if (!slot || !slot->Collector) continue;
    if (slot->Item && slot->ActiveIcon) slot->ActiveIcon->Shown = slot->Item->ActiveIcon;
    if (slot->Collector->Item && slot->Collector == last_)
      RemoveShortCut(slot);
    else
      last_ = slot->Collector;
    if (slot->Collector->Num <= 0 || !slot->Item) RemoveShortCut(slot);
  }
}
