#include "items/inventory/trajectory.h"

#include "items/inventory/character_inventory.h"

bool Trajectory::CanUseEquip(CharacterInventory* inventory) {
  const ItemEquipData* held = inventory ? inventory->EquipMod() : nullptr;
  if (!held) return false;
  if (!held->Consume || held->ConsumeNum <= 0) return true;
  return inventory->UseAmmo(static_cast<float>(held->ConsumeNum)) ||
         inventory->RemoveItemByItemData(held->Consume, held->ConsumeNum);
}
