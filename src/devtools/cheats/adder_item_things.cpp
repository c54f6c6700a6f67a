#include <algorithm>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "devtools/cheats/adder_item.h"
#include "devtools/cheats/gifts.h"
#include "engine/base/chance.h"
#include "engine/base/texts.h"
#include "engine/ui/controls.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "quests/log/player_quests_manager.h"
#include "world/vehicles/bike.h"

namespace {
using Types = std::initializer_list<EquipType>;

std::vector<Ref<ItemData>> itemsOf(Types types) {
  return Gifts::Items([&](const ItemData& item) { return std::ranges::count(types, item.Type) > 0; });
}
std::vector<Ref<ItemData>> itemsBut(Types types) {
  return Gifts::Items([&](const ItemData& item) { return std::ranges::count(types, item.Type) == 0; });
}

void giveOneOfEach(const std::vector<Ref<ItemData>>& items) {
  for (const Ref<ItemData>& item : items) Gifts::Give(item, 1);
}

void bringVehicle(const ItemData& item, int32_t count) {
  const Ref<Object> vehicle = item.Mod.GetSpawnObject(0);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!vehicle || !player || !player->Inventory) return;
  if (const Ref<Bike> bike = vehicle->Get<Bike>()) {
    bike->CreatUID();
    bike->Key = item.ItemKey;
  }
  player->Inventory->SpawnNPC(vehicle, count);
}

void fulfil(const QuestObjective& objective, const std::string& quest, PlayerCharacter& player) {
  if (objective.Is(QuestObjectiveType::Item) && objective.Item) {
    const int32_t have = player.Inventory->GetItemNumber(objective.Item->ItemKey);
    if (have >= objective.Num) return;
    Log::Info("has <color=yellow>", objective.Item->Name, "</color> x ", have, "/", objective.Num);
    Gifts::Give(objective.Item, objective.Num - have);
    Log::Info("Need to add <color=yellow>", objective.Item->Name, "</color> x ", objective.Num - have);
  } else if (objective.Is(QuestObjectiveType::Kill)) {
    if (Quorvel.playerQuest->GetKillCount(quest, objective.Key) < objective.Num)
      Quorvel.playerQuest->AddKillCount(player.object().Position(), objective.Key, quest, objective.Num, true);
  } else if (objective.Is(QuestObjectiveType::Money)) {
    player.Inventory->AddMoney(objective.Num);
  }
}
}  // namespace

void AdderItem::AddItem() {
  Quorvel.PlayButtonSound(false, __func__);
  const Ref<ItemData> item = ItemKey ? Quorvel.GetItemByKey(Texts::Upper(ItemKey->Text)) : nullptr;
  if (!item) return;
  const int32_t count = Number && !Number->Text.empty() ? numberIn(Number) : 1;
  item->Type == EquipType::Bike ? bringVehicle(*item, count) : Gifts::Give(item, count);
}

void AdderItem::AddAllItems() {
  const std::vector<Ref<ItemData>> items = itemsBut({EquipType::Bike, EquipType::Skill});
  for (int32_t left = numberIn(FreeCount); left > 0 && !items.empty(); left--) {
    const Ref<ItemData> item = Chance::Pick(items);
    Gifts::Give(item, 1);
    Log::Info("Add <color=yellow>", item->Name, "</color>");
  }
}

void AdderItem::AddAllLoot() {
  int32_t left = numberIn(FreeCount);
  for (const Ref<ItemData>& item : itemsOf({EquipType::Loot})) {
    if (left <= 0) break;
    Log::Info("Count ", left--);
    Gifts::Give(item, Chance::Whole(1, 5));
  }
}

void AdderItem::FreeAllItem() {
  Quorvel.PlayButtonSound(false, __func__);
  int32_t left = numberIn(FreeCount);
  for (const Ref<ItemData>& item : itemsBut({EquipType::Skill})) {
    if (left <= 0) break;
    left--;
    Gifts::Give(item, 1);
  }
}

void AdderItem::FreeEquipAll() {
  Quorvel.PlayButtonSound(false, __func__);
  giveOneOfEach(itemsBut({EquipType::Skill, EquipType::Loot, EquipType::NPC, EquipType::Eatable}));
}

void AdderItem::FreeEatableAll() {
  Quorvel.PlayButtonSound(false, __func__);
  giveOneOfEach(itemsOf({EquipType::Eatable}));
}

void AdderItem::AddFreeItems() {
  Quorvel.PlayButtonSound(false, __func__);
  giveOneOfEach(itemsOf({EquipType::PrimaryHandEquip, EquipType::SecondaryHandEquip}));
}

void AdderItem::FreeHat() { giveOneOfEach(itemsOf({EquipType::HeadEquip})); }

void AdderItem::FreeCraftItem() { Gifts::Give({{"POT", 1}, {"CAMPFIRE", 1}, {"EGG", 10}}); }

void AdderItem::FreeBuilderItem() {
  Gifts::Give({{"WOOD2", 100},
               {"METAL", 100},
               {"NAIL", 100},
               {"ROPE", 4},
               {"FARM", 2},
               {"CHICKFARM", 2},
               {"HOMEPLAN", 2},
               {"TANK", 2},
               {"HAMMER", 1}});
}

void AdderItem::FreeGoodItem() { Gifts::Give({{"AWP3", 1}, {"AMMO", 1000}, {"BACKPACK3", 1}}); }

void AdderItem::ForWedding() { Gifts::Give({{"WOOD2", 20}, {"METAL", 20}, {"NAIL", 20}, {"RING", 1}, {"ROSE", 100}}); }

void AdderItem::AddCraftItems() {
  Quorvel.PlayButtonSound(false, __func__);
  for (const ItemFreeForCraft& entry : ItemFreeCraft) Gifts::Give(entry.Item, entry.Number);
}

void AdderItem::GiveAllObjective() {
  Quorvel.PlayButtonSound(false, __func__);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!Quorvel.playerQuest || !player || !player->Inventory) return;
  for (const QuestInProcess& running : std::vector(Quorvel.playerQuest->InCompleteQuest))
    if (const QuestRef& quest = running.QuestInstance)
      for (const QuestObjective& objective : quest->Objective) fulfil(objective, quest->QuestKey, *player);
}
