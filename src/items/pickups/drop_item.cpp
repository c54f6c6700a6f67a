#include "items/pickups/drop_item.h"

#include "engine/base/chance.h"
#include "items/definitions/item_data.h"

RECORD(DropItem) { FIELDS(ItemName, Item, ItemNumMin, ItemNumMax, DropRate, DropJustOne) }

bool DropItem::Passes(float bonus) const {
  return (bonus + DropRate) * 101 >= static_cast<float>(Chance::Whole(0, 100));
}

int DropItem::Count() const { return Chance::Whole(ItemNumMin, ItemNumMax); }

std::vector<std::string> ItemKeysOf(const std::vector<DropItem>& table) {
  std::vector<std::string> keys;
  for (const DropItem& row : table)
    if (row.Item) keys.push_back(row.Item->ItemKey);
  return keys;
}
