#include "devtools/cheats/gifts.h"

#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"

void Gifts::Give(const Ref<ItemData>& item, int32_t count) {
  if (const Ref<CharacterInventory> bag = Played::Inventory(); bag && item && count > 0)
    bag->AddItemByItemData(item, count);
}

void Gifts::Give(std::initializer_list<Gift> gifts) {
  if (!Quorvel.itemManager) return;
  for (const Gift& gift : gifts) Give(Quorvel.itemManager->GetItemDataByItemKey(gift.key), gift.count);
}

std::vector<Ref<ItemData>> Gifts::Items(const std::function<bool(const ItemData&)>& fits) {
  std::vector<Ref<ItemData>> items;
  if (!Quorvel.itemManager) return items;
  for (const Ref<ItemData>& item : Quorvel.itemManager->Items)
    if (item && fits(*item)) items.push_back(item);
  return items;
}
