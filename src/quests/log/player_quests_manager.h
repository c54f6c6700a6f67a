#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "quests/log/quest_records.h"

class NPCCharacter;

// The player's quest log: what runs, what is done, and the tallies that objectives count.
class PlayerQuestsManager : public Component {
 public:
  std::string ManualSelectedQuestKey;  // the quest the player chose to follow
  std::shared_ptr<NPCQuestInstance> QuestTracked;
  std::vector<ContactTask> Contact;
  std::vector<KilledTask> Killed;
  std::vector<std::string> Completed;
  std::vector<QuestInProcess> InCompleteQuest;  // in order of acceptance
  std::vector<QuestInTime> QuestsOnTime;
  Ref<NPCCharacter> CurrentNPC;
  std::string LatestNPCKey;
  float DelayPassingQuest = 0;
  Sound PopSFX;
  std::vector<std::string> EnemyKeyWithOutClosed;  // their kills count at any distance

  // --- done and running
  bool IsCompleted(std::string_view questKey) const { return !questKey.empty() && IsQuestCompleted(questKey); }
  bool IsQuestCompleted(std::string_view questKey) const;
  bool IsQuestInComplete(std::string_view questKey) const;
  void AddCompleteKey(std::string_view key);
  void RemoveCompletedQuest(std::string_view key);
  void ResetJob();  // the quests of a job can be done again

  // --- kept with the character (quest_texts.cpp)
  void SaveQuest();
  void LoadQuest();

  // --- tallies
  bool IsItemKeysNeeded(const std::vector<std::string>&) const { return false; }
  bool CanDoMoreQuest(const std::vector<Shared<NPCQuestInstance>>& questAll) const { return !questAll.empty(); }
  bool IsKilled(std::string_view npckey) const;
  int GetKillCount(std::string_view questKey, std::string_view key) const;  // "" for any quest
  int GetItemKeyNeededCount(std::string_view key) const;                    // how many the running quests ask for
};
