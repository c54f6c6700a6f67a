#include "items/trade/loot.h"

#include <algorithm>

#include "characters/status/character_status.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "quests/log/player_quests_manager.h"

namespace {
// Who carries a hammer wants to build the raft; its wood is no loot.
bool isKeptForRaft(const std::string& key) {
  return Ext::Has(Kinds::Get().RaftMaterials, key) && !HasHappened("BUILDBOAT") &&
         Played::Inventory()->CheckItemNumber("HAMMER", 1);
}

bool isLoot(const ItemData& item) {
  const std::string& key = item.ItemKey;
  const bool isFisherman = Played::Status()->JobIndex == static_cast<int>(JobsName::Fisherman);
  return (item.Type == EquipType::Loot || Quorvel.IsSureSell(key) || (isFisherman && Quorvel.IsFish(key))) &&
         !IsKept(item);
}

std::vector<ItemStack> stacksOf(bool isMeant(const ItemData&)) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag || !Played::Status()) return {};
  std::vector<ItemStack> stacks = bag->Items;
  std::erase_if(stacks, [&](const ItemStack& stack) { return !stack || !stack->Item || !isMeant(*stack->Item); });
  return stacks;
}
}  // namespace

bool IsKept(const ItemData& item) {
  const std::string& key = item.ItemKey;
  const bool isAskedFor = Quorvel.playerQuest && Quorvel.playerQuest->IsItemKeyNeeded(key);
  return Quorvel.IsCannotSell(key) || isAskedFor || isKeptForRaft(key);
}

int32_t SurplusOf(const ItemCollector& stack) {
  const int32_t asked = Quorvel.playerQuest ? Quorvel.playerQuest->GetItemKeyNeededCount(stack.Item->ItemKey) : 0;
  return std::max(0, stack.Num - asked);
}

std::vector<ItemStack> LootInTheBag() { return stacksOf(isLoot); }

std::vector<ItemStack> GoodsForTheStall() {
  return stacksOf([](const ItemData& item) {
    return item.Type != EquipType::Skill && !Played::Inventory()->IsEquiped(item.ItemKey);
  });
}
