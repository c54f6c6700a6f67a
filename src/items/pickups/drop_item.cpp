#include "items/pickups/drop_item.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "quests/log/player_quests_manager.h"

RECORD(DropItem) { FIELDS(ItemName, Item, ItemNumMin, ItemNumMax, DropRate, DropJustOne) }

bool DropItem::Passes(float bonus) const {
  return (bonus + DropRate) * 101 >= static_cast<float>(Chance::Whole(0, 100));
}

float DropItem::QuestBonus() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!Item || !player || !player->Inventory || !Quorvel.playerQuest) return 0;
  for (const QuestInProcess& running : Quorvel.playerQuest->InCompleteQuest) {
    if (!running.QuestInstance) continue;
    for (const QuestObjective& goal : running.QuestInstance->Objective) {
      const bool asksForIt =
          goal.ObjectiveType == QuestObjectiveType::Item && (goal.Item == Item || goal.Key == Item->ItemKey);
      if (asksForIt && !player->Inventory->CheckItemNumber(Item->ItemKey, goal.Num)) return 0.5f;
    }
  }
  return 0;
}

int DropItem::Count() const { return Chance::Whole(ItemNumMin, ItemNumMax); }

std::vector<std::string> ItemKeysOf(const std::vector<DropItem>& table) {
  std::vector<std::string> keys;
  for (const DropItem& row : table)
    if (row.Item) keys.push_back(row.Item->ItemKey);
  return keys;
}
