#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "items/definitions/item_types.h"

class GUIItem;
class ItemData;
class KeepOldShotcut;

// The bar of quick slots: each shows a stack of the player's bag, which one tap uses.
class GUIShortcutManager : public Component {
 public:
  Ref<KeepOldShotcut> OldShortcuts;
  std::vector<Ref<GUIItem>> Shortcuts;
  int32_t updateCount = 0, lastestUpdateCount = 0;

  void AddShortCut(Ref<GUIItem> item);
  void AddShortCutByItemData(Ref<ItemData> item, int index);  // -1: into the first free slot
  void RemoveShortCut(const std::string& key);
  void RemoveShortCut(Ref<GUIItem> item);
  void RemoveShortcutGUI(Ref<GUIItem> item);
  void UseShortcut(Ref<GUIItem> item);
  void ClearSlot();
  void ApplyShortCutData() { updateCount = lastestUpdateCount = 0; }
  bool HasChanged() { return std::exchange(lastestUpdateCount, updateCount) != updateCount; }
  void SaveShortcutKey(int index);
  void RemoveSaveShortcutKey(int index);

  // --- for buttons, which know their slot by its number
  void UseSlot(int index) { UseShortcut(Slot(index)); }
  void EmptySlot(int index);  // for good: the memory forgets it too
  Ref<GUIItem> Slot(int index) const;

  void created() override;
  void frame() override;

 private:
  int slotShowing(const ItemStack& stack) const;  // -1: none
  int firstFreeSlot() const;
  void fill(int index, const ItemStack& stack);

  ItemStack last_;  // in the slot before
};
