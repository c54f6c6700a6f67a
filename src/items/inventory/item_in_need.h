#pragma once
#include <vector>

#include "items/definitions/item_types.h"

// The stacks of a bag from which a need is filled, and how many come from each.
struct ItemInNeedChoosed {
  std::vector<ItemStack> Collector;
  std::vector<int32_t> Num;
  bool RemoveAfterUse = true;  // false: a tool
};
