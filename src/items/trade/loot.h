#pragma once
#include <functional>
#include <vector>

#include "items/definitions/item_collector.h"

// The player still has a use for it, so that it is sold by hand only.
bool IsKept(const ItemData& item);

// All that the player carries of a kind.
std::vector<ItemStack> StacksInTheBag(const std::function<bool(ItemData&)>& isMeant);

// What the player carries only to sell it: all of it can leave the bag in one go.
std::vector<ItemStack> LootInTheBag();

// What customers of the player's stall may ask for.
std::vector<ItemStack> GoodsForTheStall();

// Goods that the player sells in one go: of each stack all pieces that no errand asks for.
class BulkSale {
 public:
  struct Lot {
    ItemStack Stack;
    int32_t Num;
    double Worth;
  };
  std::vector<Lot> Lots;
  double Worth = 0;  // of all; the buyer may pay more or less

  BulkSale(const std::vector<ItemStack>& goods, const std::function<int32_t(const ItemCollector&)>& priceOfOne);
  void Close(int32_t pay) const;  // the goods leave the bag, and the money comes in
};
