#pragma once
#include <vector>

#include "items/definitions/item_types.h"

// The player still has a use for it, so that it is sold by hand only.
bool IsKept(const ItemData& item);

// What the player carries only to sell it: all of it can leave the bag in one go.
std::vector<ItemStack> LootInTheBag();

// What customers of the player's stall may ask for.
std::vector<ItemStack> GoodsForTheStall();
