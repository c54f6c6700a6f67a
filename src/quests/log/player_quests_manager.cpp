#include "quests/log/player_quests_manager.h"

#include <algorithm>

#include "core/ext/lists.h"
#include "core/facade/kinds.h"
#include "items/definitions/item_data.h"

DESCRIBE(PlayerQuestsManager, Component) { FIELDS(PopSFX, EnemyKeyWithOutClosed) }

const NPCOption* NPCDialog::GetOption(std::string_view id) const {
  auto found = std::ranges::find(Option, id, &NPCOption::OptionID);
  return found == Option.end() ? nullptr : &*found;
}

bool PlayerQuestsManager::IsQuestCompleted(std::string_view questKey) const { return Lists::Has(Completed, questKey); }

bool PlayerQuestsManager::IsQuestInComplete(std::string_view questKey) const {
  return std::ranges::any_of(InCompleteQuest, [&](const QuestInProcess& running) {
    return running.QuestInstance && running.QuestInstance->QuestKey == questKey;
  });
}

void PlayerQuestsManager::AddCompleteKey(std::string_view key) { Lists::AddOnce(Completed, key); }

void PlayerQuestsManager::RemoveCompletedQuest(std::string_view key) { Lists::RemoveFirst(Completed, key); }

void PlayerQuestsManager::ResetJob() {
  std::erase_if(Completed, [](const std::string& key) { return Lists::Has(Kinds::Get().JobQuests, key); });
}

bool PlayerQuestsManager::IsKilled(std::string_view npckey) const {
  return std::ranges::find(Killed, npckey, &KilledTask::TargetKey) != Killed.end();
}

int PlayerQuestsManager::GetKillCount(std::string_view questKey, std::string_view key) const {
  for (const KilledTask& task : Killed)
    if (task.TargetKey == key && (questKey.empty() || task.QuestKey == questKey)) return task.Count;
  return 0;
}

int PlayerQuestsManager::GetItemKeyNeededCount(std::string_view key) const {
  int needed = 0;
  for (const QuestInProcess& running : InCompleteQuest) {
    if (!running.QuestInstance) continue;
    for (const QuestObjective& objective : running.QuestInstance->Objective)
      if (objective.ObjectiveType == QuestObjectiveType::Item &&
          (objective.Item ? objective.Item->ItemKey : objective.Key) == key)
        needed += objective.Num;
  }
  return needed;
}
