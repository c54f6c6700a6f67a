#include <algorithm>

#include "characters/damage/damage_manager.h"
#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/pickups/drop_on_dead.h"
#include "quests/log/player_quests_manager.h"

// What the world asks every frame: is this still wanted by a running quest?

namespace {
template <class Test>
bool anyObjective(const PlayerQuestsManager& log, Test test) {
  if (!Played::Inventory()) return false;
  for (const QuestRef& quest : log.Running())
    for (const QuestObjective& objective : quest->Objective)
      if (test(objective, quest)) return true;
  return false;
}

bool lacks(const QuestObjective& objective, const std::string& itemKey) {
  return objective.AsksFor(itemKey) && !Played::Inventory()->CheckItemNumber(itemKey, objective.Num);
}

bool dropsWhatLacks(const DamageManager& npc, const QuestObjective& objective) {
  const Ref<DropOnDead> loot = npc.Get<DropOnDead>();
  return loot && std::ranges::any_of(loot->ItemDrops, [&](const DropItem& row) {
           return row.Item && lacks(objective, row.Item->ItemKey);
         });
}
}  // namespace

bool PlayerQuestsManager::IsItemKeysNeeded(const std::vector<std::string>& items) const {
  const auto isLacking = [this](const std::string& key) {
    return anyObjective(*this, [&](const QuestObjective& objective, const QuestRef&) { return lacks(objective, key); });
  };
  return !InCompleteQuest.empty() && std::ranges::any_of(items, [&](const std::string& key) {
    const std::optional<PairedKey> pair = Quorvel.GetItemKeyInNeedPaired(key);
    return (pair && isLacking(pair->FruitItemKey)) || isLacking(key);
  });
}

bool PlayerQuestsManager::IsItemKeyNeeded(std::string_view itemKey) const {
  return anyObjective(*this,
                      [&](const QuestObjective& objective, const QuestRef&) { return objective.AsksFor(itemKey); });
}

int PlayerQuestsManager::GetItemKeyNeededCount(std::string_view key) const {
  int needed = 0;
  if (!Played::Inventory()) return needed;
  for (const QuestRef& quest : Running())
    for (const QuestObjective& objective : quest->Objective)
      if (objective.AsksFor(key)) needed += objective.Num;
  return needed;
}

bool PlayerQuestsManager::IsTargetNeeded(Ref<DamageManager> npc) const {
  if (!npc) return false;
  const std::string& key = npc->NPCKey;
  return anyObjective(*this, [&](const QuestObjective& objective, const QuestRef& quest) {
    switch (objective.ObjectiveType) {
      case QuestObjectiveType::Complete:
        return OwnerOf(objective.Key) == key && !IsObjectivePassed(quest) && !IsIncompleted(key);
      case QuestObjectiveType::Kill:
        return objective.Key == key && !CheckKillCount(quest->QuestKey, key, objective.Num);
      case QuestObjectiveType::Item:
        return dropsWhatLacks(*npc, objective);
      default:
        return false;
    }
  });
}

bool PlayerQuestsManager::IsNPCNeeded(std::string_view key) const {
  const auto isAwaited = [&](const QuestObjective& objective, const QuestRef& quest) {
    if (Facade::GetOnlyLetter(objective.Key) != key) return false;
    return (objective.Is(QuestObjectiveType::Complete) && !IsQuestCompleted(objective.Key)) ||
           (objective.Is(QuestObjectiveType::Contact) && !ProgressOf(objective, quest->QuestKey).IsMet);
  };
  return anyObjective(*this, isAwaited) && !IsIncompleted(key);
}

bool PlayerQuestsManager::CanDoMoreQuest(const std::vector<Shared<NPCQuestInstance>>& questAll) const {
  const auto isContinued = [this](const std::string& key) {
    return std::ranges::any_of(Running(), [&](const QuestRef& running) { return running->ContinueQuestKey == key; });
  };
  return std::ranges::any_of(questAll, [&](const Shared<NPCQuestInstance>& quest) {
    return quest && (!IsCompleted(quest->QuestKey) || isContinued(quest->QuestKey));
  });
}
