#pragma once
#include <string>

#include "engine/objects/ref.h"
#include "items/definitions/item_types.h"

class CharacterInventory;
class ItemData;

// What an item is worth to the player who would wear it. Item and stack may be none.
namespace ItemRules {
int32_t DamagePlus(const ItemStack& item, bool preview);  // by its upgrade level, or by the next one
int32_t DefendPlus(const ItemStack& item, bool preview);
float GetDamageOfItem(Ref<ItemData> item, const ItemStack& collector);
float GetDefendOfItem(Ref<ItemData> item, const ItemStack& collector);
float GetSpaceOfItem(Ref<ItemData> item, const ItemStack& collector);
bool IsBetter(Ref<ItemData> item, const ItemStack& collector);  // than what the player wears in its slot
bool IsKnife(const std::string& itemKey);
bool IsSword(const std::string& itemKey);
}  // namespace ItemRules
