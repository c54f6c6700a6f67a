#pragma once
#include <functional>
#include <initializer_list>
#include <vector>

#include "engine/objects/ref.h"

class ItemData;

// Things out of nowhere, into the player's bag. Without a player, or for an unknown key, nothing happens.
namespace Gifts {
struct Gift {
  const char* key;
  int32_t count;
};
void Give(const Ref<ItemData>& item, int32_t count);
void Give(std::initializer_list<Gift> gifts);
std::vector<Ref<ItemData>> Items(const std::function<bool(const ItemData&)>& fits);  // in the table's order
}  // namespace Gifts
