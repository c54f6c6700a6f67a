#include "core/ext/trajectory.h"

#include "items/inventory/character_inventory.h"

bool Trajectory::CanUseEquip(CharacterInventory* inventory) {
  const ItemEquipData* held = inventory ? inventory->EquipMod() : nullptr;
  if (!held) return false;
  if (inventory->AmmoNow + 1 >= held->ConsumeNum) {
    inventory->UseAmmo(static_cast<float>(held->ConsumeNum));
    return true;
  }
  return !held->Consume || held->ConsumeNum <= 0 || inventory->RemoveItemByItemData(held->Consume, held->ConsumeNum);
}
