#include "items/trade/loot.h"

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
}  // namespace

std::vector<ItemStack> StacksInTheBag(const std::function<bool(ItemData&)>& isMeant) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  std::vector<ItemStack> stacks = bag ? bag->Items : std::vector<ItemStack>();
  std::erase_if(stacks, [&](const ItemStack& stack) { return !stack || !stack->Item || !isMeant(*stack->Item); });
  return stacks;
}

bool IsKept(const ItemData& item) {
  const std::string& key = item.ItemKey;
  const bool isAskedFor = Quorvel.playerQuest && Quorvel.playerQuest->IsItemKeyNeeded(key);
  return Quorvel.IsCannotSell(key) || isAskedFor || isKeptForRaft(key);
}

std::vector<ItemStack> LootInTheBag() { return StacksInTheBag(isLoot); }

std::vector<ItemStack> GoodsForTheStall() {
  return StacksInTheBag([](const ItemData& item) {
    return item.Type != EquipType::Skill && !Played::Inventory()->IsEquiped(item.ItemKey);
  });
}

BulkSale::BulkSale(const std::vector<ItemStack>& goods,
                   const std::function<int32_t(const ItemCollector&)>& priceOfOne) {
  for (const ItemStack& stack : goods) {
    const int32_t asked = Quorvel.playerQuest ? Quorvel.playerQuest->GetItemKeyNeededCount(stack->Item->ItemKey) : 0;
    const int32_t num = stack->Num - asked;
    if (num <= 0) continue;
    Lots.push_back({stack, num, static_cast<double>(num) * priceOfOne(*stack)});
    Worth += Lots.back().Worth;
  }
}

void BulkSale::Close(int32_t pay) const {
  const Ref<CharacterInventory> bag = Played::Inventory();
  for (const Lot& lot : Lots) bag->RemoveItem(lot.Stack, lot.Num);
  bag->AddMoney(pay);
}
