#include "world/building/needs.h"

#include <algorithm>

#include "core/ext/effects.h"
#include "engine/base/chance.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"

bool Needs::AreHeld(const std::vector<ItemFree>& needs) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  return bag &&
         std::ranges::all_of(needs, [&](const ItemFree& need) { return bag->CheckItemNumber(need.Item, need.Count); });
}

bool Needs::Pay(const std::vector<ItemFree>& needs) {
  if (!AreHeld(needs)) return false;
  for (const ItemFree& need : needs) Played::Inventory()->RemoveItemByItemData(need.Item, need.Count);
  return true;
}

void Needs::TellLack(const ItemData& item, bool permanent) {
  Notice(item.NameENG + " is not enough", item.Name + " ไม่พอ", item.Icon, Str(Chance::Whole(0, 100)), 3, permanent);
}
