#include <algorithm>

#include "characters/damage/damage_package.h"
#include "characters/player/player_character.h"
#include "characters/status/character_buff_manager.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "npcs/ai/boss_killed.h"
#include "quests/log/player_quests_manager.h"
#include "world/farming/plant.h"
#include "world/placed/object_placed_manager.h"

// What kind of thing an item is, what shops and quests need of it, and the player's scores and buffs.

namespace {
auto findScore(std::vector<GameScore>& scores, std::string_view key) {
  return std::ranges::find(scores, key, &GameScore::Key);
}
}  // namespace

bool Facade::IsFish(std::string_view key) { return Ext::Has(Kinds::Get().Fish, key); }

bool Facade::IsShield(std::string_view itemKey) { return Ext::Has(Kinds::Get().Shields, itemKey); }

bool Facade::IsMelee(DamagesType type) {
  switch (type) {
    case DamagesType::Chop:
    case DamagesType::Dig:
    case DamagesType::Break:
    case DamagesType::Slash:
    case DamagesType::Stab:
    case DamagesType::Hand:
      return true;
    default:
      return false;  // also several at once
  }
}

bool Facade::IsFarmItem(std::string_view key) { return Ext::Has(Kinds::Get().FromAnimals, key); }

bool Facade::IsFarmProduct(Ref<ItemData> item) {
  return item && (item->IsJay || IsFarmItem(item->ItemKey) || Ext::Has(Kinds::Get().FromTrees, item->ItemKey));
}

bool Facade::IsKillSomething(std::string_view key) { return !Ext::Has(Kinds::Get().NoCreatures, key); }

bool Facade::IsCannotSell(std::string_view key) const { return Ext::Has(CannotSellKey, key); }

bool Facade::IsSureSell(std::string_view key) const {
  if (Ext::Has(SureSellKey, key)) return true;
  const bool isFarmer = Player() && Player()->Status.JobIndex == static_cast<int>(JobsName::Farmer);
  return isFarmer && Ext::Has(ItemFruits, key);
}

// What was sown counts as the fruit it will bear. One plant that goes on bearing is enough for any number.
int Facade::ItemInShopNeeded(const std::vector<std::string>& itemKeys) const {
  if (!playerQuest || !Player() || !Player()->Inventory) return 0;
  const CharacterInventory& inventory = *Player()->Inventory;
  for (const std::string& key : itemKeys) {
    int owned, needed;
    if (std::optional<PairedKey> pair = GetItemKeyInNeedPaired(key)) {
      owned = inventory.GetItemNumber(pair->FruitItemKey) + inventory.GetItemNumber(pair->SeedItemKey) +
              (objectManager ? objectManager->SeedPlaced(pair->SeedItemKey) : 0);
      needed = playerQuest->GetItemKeyNeededCount(pair->FruitItemKey);
      if (!pair->HavestDead) needed = needed > 0 ? 1 : 0;
    } else {
      owned = inventory.GetItemNumber(key);
      needed = playerQuest->GetItemKeyNeededCount(key);
    }
    if (owned < needed) return owned - needed;
  }
  return 0;
}

void Facade::SetupPairedKey() {
  itemPaired.clear();
  if (itemManager)
    for (const Ref<ItemData>& item : itemManager->Items) {
      if (!item || item->Type != EquipType::PrimaryHandEquip) continue;
      const Ref<Object> grown = item->Mod.GetSpawnObject(0);
      const Ref<Plant> plant = grown ? grown->Get<Plant>() : nullptr;
      if (plant)
        itemPaired.push_back({.FruitItemKey = plant->Fruit ? plant->Fruit->ItemKey : "",
                              .SeedItemKey = item->ItemKey,
                              .HavestDead = plant->HavestAndDead});
    }
  const std::vector<PairedKey>& ores = Kinds::Get().Ores;
  itemPaired.insert(itemPaired.end(), ores.begin(), ores.end());
}

void Facade::AddNewPair(std::string_view fruit, std::string_view seed) {
  itemPaired.push_back({std::string(fruit), std::string(seed)});
}

std::optional<PairedKey> Facade::GetItemKeyInNeedPaired(std::string_view itemKey) const {
  for (const PairedKey& pair : itemPaired)
    if (pair.FruitItemKey == itemKey || pair.SeedItemKey == itemKey) return pair;
  return {};
}

bool Facade::IsUpperChar(std::string_view text) {
  return std::ranges::any_of(text, [](char c) { return c >= 'A' && c <= 'Z'; });
}

// Very old saves name items by their place in the registry, or by their key in small letters.
std::string Facade::GetKeyInsteadOfItemKey(std::string_view key, Ref<ItemManager> items) {
  if (!items) return "";
  Log::Info("<color=magenta>********** Get Item ID!!! ********** </color> ", key);
  if (std::optional<int32_t> place = Numbers::ParseInt(key)) {
    const bool exists = *place >= 0 && *place < static_cast<int32_t>(items->Items.size());
    return exists && items->Items[static_cast<size_t>(*place)] ? items->Items[static_cast<size_t>(*place)]->ItemKey
                                                               : "";
  }
  const std::string upper = Texts::Upper(key);
  return items->GetItemDataByItemKey(upper) ? upper : "";
}

std::string Facade::ConvertToItemKey(std::string_view ID) const {
  return IsUpperChar(ID) ? std::string(ID) : GetKeyInsteadOfItemKey(ID, itemManager);
}

void Facade::AddScore(std::string_view key, int num) {
  if (auto score = findScore(Scores, key); score != Scores.end())
    score->Score += num;
  else
    Scores.push_back({std::string(key), num});
}

void Facade::SetScore(std::string_view key, int num) {
  if (auto score = findScore(Scores, key); score != Scores.end())
    score->Score = num;
  else
    Scores.push_back({std::string(key), num});
}

void Facade::SetMaxScore(std::string_view key, int num) {
  if (auto score = findScore(Scores, key); score == Scores.end() || score->Score < num) SetScore(key, num);
}

bool Facade::HasScoreKey(std::string_view key) const { return std::ranges::count(Scores, key, &GameScore::Key) > 0; }

bool Facade::IsBossKilled() const { return BossKill && BossKill->IsKilled; }

void Facade::AddBuff(Ref<ItemData> item, BuffType type, float value, float duration) {
  Log::Info("Buff <color=yellow>", NameOf(type), "</color>");
  if (gameData && gameData->Buffs) gameData->Buffs->AddBuff(type, item, value, duration);
}

void Facade::RestartBuff() {
  if (gameData && gameData->Buffs) gameData->Buffs->ResetBuff();
}

Ref<ItemData> Facade::GetItemByKey(const std::string& key) const {
  return itemManager ? itemManager->GetItemByKeyOrName(key) : nullptr;
}
