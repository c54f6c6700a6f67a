#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "quests/log/quest_records.h"

class DamageManager;
class NPCCharacter;

// The player's quest log: what runs, what is done, and the tallies that objectives count. Whatever else an objective
// needs (items, money, places, flags, friends) is asked of its keeper at the moment of the test.
//
// Its sources: this one's namesake (the lists, the frame), and quest_log_save, _objectives, _needs, _completion,
// _focus.
class PlayerQuestsManager : public Component {
 public:
  std::string ManualSelectedQuestKey;  // the quest the player chose to follow
  QuestRef QuestTracked;               // the one that the screen showed last
  std::vector<ContactTask> Contact;
  std::vector<KilledTask> Killed;
  std::vector<std::string> Completed;
  std::vector<QuestInProcess> InCompleteQuest;  // in order of acceptance
  std::vector<QuestInTime> QuestsOnTime;
  Ref<NPCCharacter> CurrentNPC;  // to whom the player talks
  std::string LatestNPCKey;      // whose offer was accepted last
  QuestRef CurrentAskingQuest;
  int GhostKillCount = 0;
  std::vector<std::string> ItemsForReturn;
  float DelayPassingQuest = 0;  // for so many seconds no quest counts as met
  Sound PopSFX;
  std::vector<std::string> EnemyKeyWithOutClosed;  // their kills count at any distance

  // The running quests, without those that nobody gives any more.
  std::vector<QuestRef> Running() const;
  std::vector<QuestRef> NewestFirst() const;

  // --- running and done
  void StartAcceptQuest(const QuestRef& quest);
  void AddQuestToIncompleteList(const QuestRef& quest) { InCompleteQuest.push_back({quest}); }
  void RemoveIncompleteQuest(const QuestRef& quest);
  void RemoveIncompltedKey(std::string_view key);
  void AddCompletedQuestToList(const QuestRef& quest);
  void AddCompleteKey(std::string_view key);
  void RemoveCompletedQuest(std::string_view key);
  bool IsCompleted(std::string_view questKey) const { return !questKey.empty() && IsQuestCompleted(questKey); }
  bool IsQuestCompleted(std::string_view questKey) const;
  bool IsQuestCompleted(const QuestRef& quest) const { return !quest || IsQuestCompleted(quest->QuestKey); }
  bool IsQuestInComplete(std::string_view questKey) const { return GetIncompleteQuest(questKey) != nullptr; }
  bool IsQuestInComplete(const QuestRef& quest) const { return quest && IsQuestInComplete(quest->QuestKey); }
  bool IsIncompleted(std::string_view npcKey) const { return GetCurrentIncompleteQuest(npcKey) != nullptr; }
  QuestRef GetCurrentIncompleteQuest(std::string_view npcKey) const;  // the first whose key holds the text
  QuestRef GetIncompleteQuest(std::string_view questKey) const;
  void AcceptingQuest(float delay) { DelayPassingQuest = delay; }

  // --- kept with the character (quest_log_save.cpp)
  void SaveQuest();
  void LoadQuest();
  void OnMainmenu();

  // --- objectives and their tallies (quest_log_objectives.cpp). For a quest key, "" means any.
  bool IsObjectivePassed(const QuestRef& quest) const;
  ObjectiveProgress ProgressOf(const QuestObjective& objective, std::string_view questKey) const;

  void AddKillCount(Vec3 killedPos, std::string_view targetkey, std::string_view questKey, int count,
                    bool withoutLength);
  bool CheckKillCount(std::string_view questKey, std::string_view targetKey, int count) const;
  int GetKillCount(std::string_view questKey, std::string_view key) const;
  bool IsKilled(std::string_view npckey) const;
  void RemoveKill(std::string_view targetKey);  // its counts become 0

  void AddContact(std::string_view key, int count);
  void ApplyContact(std::string_view npcKey) { AddContact(npcKey, 1); }
  bool CheckContact(std::string_view key) const { return CheckContactCount(key, 1); }
  bool CheckContactCount(std::string_view key, int count) const;
  bool IsContacted(std::string_view key) const;
  bool RemoveContacted(std::string_view key);
  void OpenNPC(Ref<NPCCharacter> npc);  // a conversation begins
  void OpenQuestByNPC(Ref<NPCCharacter> npc);
  void OpenNPCQuest();
  void MakeContactCurrentNPC() { OpenNPCQuest(); }

  void AddedDoingQuest(std::string_view key, int64_t time) { QuestsOnTime.push_back({std::string(key), time}); }
  int64_t GetQuestOnTime(std::string_view key) const;
  bool IsOnTime(int64_t time, std::string_view questKey) const;

  // --- what the running quests still need (quest_log_needs.cpp)
  bool IsItemKeysNeeded(const std::vector<std::string>& items) const;  // ... and the player lacks
  bool IsItemKeyNeeded(std::string_view itemKey) const;
  int GetItemKeyNeededCount(std::string_view key) const;
  bool IsTargetNeeded(Ref<DamageManager> npc) const;
  bool IsNPCNeeded(std::string_view key) const;
  bool CanDoMoreQuest(const std::vector<Shared<NPCQuestInstance>>& questAll) const;

  // --- when a quest changes hands (quest_log_completion.cpp)
  void AcceptedQuest(const QuestRef& quest);  // takes the needed item, once an acceptance
  void ForgetNeededItem(const QuestRef& quest);
  bool PayObjective(const QuestRef& quest);  // takes all that was asked for, or nothing
  bool GiveReward(const QuestRef& quest, Ref<NPCCharacter> npc);
  void QuestAbadonned(QuestRef quest, std::string_view customText = "");
  void AbadonnedAllObjectives(const QuestRef& quest);
  void ClearKilledQuest(const QuestRef& quest);
  void ApplyJob(int jobIndex);
  void ApplyJob2(int jobIndex);
  void ResetJob();  // the quests of a job can be done again

  // --- which quest the screen follows (quest_log_focus.cpp)
  void FocusToNextSuccessQuest();
  void ShowSuccessObjectiveActionText(const QuestRef& quest);
  void RemoveObjectivePassedText(std::string_view key);
  void RemoveManualSelected(std::string_view questKey);
  void AddItemKey(std::string_view key, int number = 0);  // it came into a bag
  void NPCKilled(std::string_view key);
  static void Track(const QuestRef& quest);

  // --- a quest as one line, for tools (authoring/quest_line.cpp)
  static std::string GetQuestText(const QuestRef& quest);
  static QuestRef GetQuestFromText(std::string_view text);
  static std::vector<NPCDialog> DialogLoaderByText(std::string_view text);

  // --- spare: nobody calls these yet
  bool IsIncompletedQuestKey(std::string_view questKey) const { return IsQuestInComplete(questKey); }
  bool IsHasContinueQuest(const QuestRef& quest) const { return IsQuestInComplete(quest); }
  bool IsStillSame(std::string_view questKey) const;
  void CompleteCurrentAskingQuest();
  void ResetObjective(const QuestRef& quest);
  void RemoveKilled(std::string_view key);
  bool CheckContect(const QuestRef& quest) const { return CurrentNPC && quest && CheckContact(quest->NPCKey); }
  void RemoveContactTask(std::string_view targetkey) { RemoveContacted(targetkey); }
  void ClearAllContact() { Contact.clear(); }
  void ReturnThing(Vec3 point);
  void ReloadSuccessQuestList();
  static std::string GetDataFromQuest(const QuestRef& quest);

  void frame() override;
  void lateFrame() override;

 private:
  void clear();
  void endQuestsOfOtherMonths();
  static void tellItsMonthIsOver(const NPCQuestInstance& quest);
  void announceMetQuests();
  void countGhosts();
  bool isPayable(const QuestObjective& objective, std::string_view questKey) const;
  void pay(const QuestObjective& objective);
  std::vector<ContactTask> keptVisits() const;
  void giveBackNeededItem(const NPCQuestInstance& quest);
  Routine focusDelay();
  Routine focusNPCDelay();

  double popSFXTmp = -1;
  std::vector<std::string> questKeyObjectivePassed;  // the player was told that these are met
};
