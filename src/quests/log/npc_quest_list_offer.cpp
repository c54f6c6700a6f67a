#include <algorithm>

#include "characters/status/character_status.h"
#include "core/clock/game_timer.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/npc_character.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "quests/log/quest_bikes.h"

// Which quest somebody offers now. Every giver asks this in every frame.

namespace {
bool isBlocked(const NPCQuestInstance& quest) { return Quorvel.playerQuest->IsCompleted(quest.NoQuestKey); }

bool isPassedBy(const std::string& flag) { return !flag.empty() && HasHappened(flag); }

bool isUrgent(const NPCQuestInstance& quest) {
  return quest.IsHighPriolity && (quest.EventNeeded == "noevent" || isPassedBy(quest.EventNeeded)) && !isBlocked(quest);
}

bool namesCondition(const NPCQuestInstance& quest) {
  return !quest.KillNeeded.empty() || quest.ItemNeeded || !quest.ContinueQuestKey.empty() ||
         !quest.CompleteQuestKey.empty() || quest.MonthNeeded != 0 || !quest.EventNeeded.empty() ||
         !quest.MapReached.empty();
}

bool isPlain(const NPCQuestInstance& quest) {
  return !namesCondition(quest) && quest.JobLevelRequest <= 0 && quest.InfectedNeeded <= 0 && !isBlocked(quest);
}

bool suitsPlayer(const NPCQuestInstance& quest) {
  const CharacterStatus* status = Played::Status();
  if (!status) return false;
  return (quest.InfectedNeeded > 0 && status->Infected >= quest.InfectedNeeded) ||
         (quest.JobLevelRequest != 0 && status->JobLevel == quest.JobLevelRequest &&
          status->JobIndex == quest.JobIndexRequest);
}

bool isItsTime(const NPCQuestInstance& quest) {
  const Ref<GameTimer>& clock = Quorvel.timer;
  return clock && quest.MonthNeeded == clock->MonthInYear + 1 && (!quest.OnlyFirstDay || clock->WorldDate.Day == 1);
}

bool hasNeededItem(const NPCQuestInstance& quest) {
  if (!quest.ItemNeeded) return false;
  if (QuestBikes::Is(quest.ItemNeeded))
    return (Quorvel.gameData ? Quorvel.gameData->GetBikesAround() : 0) >= quest.ItemNeededCount;
  return Played::Inventory() && Played::Inventory()->GetItemNumber(quest.ItemNeeded) >= quest.ItemNeededCount;
}

bool isEarned(const NPCQuestInstance& quest, const std::string& giver) {
  const PlayerQuestsManager& log = *Quorvel.playerQuest;
  const Ref<RelationshipManager>& friends = Quorvel.relationshipManager;
  return (!quest.ContinueQuestKey.empty() && log.IsQuestInComplete(quest.ContinueQuestKey)) ||
         log.IsCompleted(quest.CompleteQuestKey) || isPassedBy(quest.EventNeeded) ||
         (!quest.MapReached.empty() && Quorvel.playerManager && Quorvel.playerManager->IsReached(quest.MapReached)) ||
         isItsTime(quest) ||
         (!quest.KillNeeded.empty() && quest.KillCountNeeded >= 1 &&
          log.GetKillCount("", quest.KillNeeded) >= quest.KillCountNeeded) ||
         (quest.RelationNeeded >= 1 && friends && friends->GetRelationLevel(giver) >= quest.RelationNeeded) ||
         hasNeededItem(quest);
}

// Sickness and mastery of a job bring their quests whatever else is done.
bool meetsCondition(const NPCQuestInstance& quest, const std::string& giver) {
  if (!namesCondition(quest) && quest.JobLevelRequest == 0 && quest.InfectedNeeded == 0) return false;
  return suitsPlayer(quest) || (isEarned(quest, giver) && !isBlocked(quest));
}
}  // namespace

QuestRef NPCQuestList::GetFirstQuest() const {
  const Ref<NPCCharacter> npc = ThisNpc ? ThisNpc : Get<NPCCharacter>();
  if (!Quorvel.playerQuest || !npc) return {};
  const PlayerQuestsManager& log = *Quorvel.playerQuest;
  const auto firstOpen = [&](auto test) -> QuestRef {
    for (const auto& quest : QuestAll)
      if (quest && test(*quest) && !log.IsQuestCompleted(quest->QuestKey)) return quest.record;
    return {};
  };

  if (QuestRef urgent = firstOpen(isUrgent)) return urgent;
  if (QuestRef running = log.GetCurrentIncompleteQuest(npc->NPCKey);
      running && std::ranges::any_of(QuestAll, [](const auto& quest) { return quest && !isBlocked(*quest); }))
    return running;
  if (QuestRef earned = firstOpen([&](const NPCQuestInstance& quest) { return meetsCondition(quest, npc->NPCKey); }))
    return earned;
  return firstOpen(isPlain);
}
