#pragma once
#include <vector>

#include "items/definitions/item_collector.h"

// The player still has a use for it, so that it is sold by hand only.
bool IsKept(const ItemData& item);

// So many of its pieces no errand asks for.
int32_t SurplusOf(const ItemCollector& stack);

// What the player carries only to sell it: all of it can leave the bag in one go.
std::vector<ItemStack> LootInTheBag();

// What customers of the player's stall may ask for.
std::vector<ItemStack> GoodsForTheStall();
