#pragma once
#include <cstdint>
#include <string>

#include "engine/objects/ref.h"

class CharacterInventory;
class ItemData;

// What things cost. The price that is shown, the one that is tested and the one that is paid come from here.
// Shop, buyer and seller may be none: then nothing of theirs counts.
namespace Prices {
int32_t Buying(Ref<ItemData> item, Ref<CharacterInventory> shop, Ref<CharacterInventory> buyer);  // at least 1
int64_t Buying(Ref<ItemData> item, Ref<CharacterInventory> shop, Ref<CharacterInventory> buyer, int32_t count);
// For one piece; the factor is the buyer's.
int32_t Selling(Ref<ItemData> item, Ref<CharacterInventory> seller, float factor);
std::string Shown(int64_t sum);  // "1,234"; nothing for 0
}  // namespace Prices
