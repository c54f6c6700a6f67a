#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "quests/log/quest_records.h"

class NPCCharacter;
class WaitingAsk;

// What somebody has to ask of the player. It chooses the quest to offer now, does the talking, accepts and completes
// quests in the player's log, and shows the mark over its owner. Answers of dialogs call the operations that begin with
// "NPC" by name.
//
// Its sources: this one's namesake (the list, the mark, asking first), _offer, _talk and _trips.
class NPCQuestList : public Component {
 public:
  Vec3 EmotionOffset{0, 2, 0}, WaitingAskOffset{0, 2, 0};
  std::vector<Shared<NPCQuestInstance>> QuestAll;  // first come, first offered
  std::vector<NPCDialog> NothingToDo;
  Ref<NPCCharacter> ThisNpc;
  QuestRef FirstQuest;   // what it offers in this frame
  int ContactCount = 0;  // presses of "accept" since the last completion
  float InteractiveDistance = 5;
  std::string MyNPCKey;
  Ref<Object> MyNotiObj;  // the mark
  Vec3 NotificationOffset{0, 2.5f, 0};
  Ref<Object> TargetFocus;
  float timeAskingFirstDelayTmp = 0, AskingDelay = 0.1f;

  // --- its quests
  static QuestRef Defined(std::string_view questKey);  // as the template of its owner has it
  QuestRef GetQuestByQuestKey(std::string_view key) const;
  QuestRef FindQuest(std::string_view key) const { return GetQuestByQuestKey(key); }
  bool IsAlreadyHasQuestKey(std::string_view key) const { return FindQuest(key) != nullptr; }
  void AddNPCKeytoQuest(std::string_view key);
  bool QuestCompletedCount(int max) const;  // at least so many are done
  bool GetObjectivePassedQuest(const QuestRef& quest) const;
  QuestRef GetFirstQuest() const;

  // --- talking (npc_quest_list_talk.cpp)
  void NPCOpenQuest();
  void NPCAcceptQuest();
  void NPCAcceptDoingQuest();
  bool JustFinishedQuest(QuestRef quest, bool isTold = true);
  void ShowCompleteText();
  void NPCOpenDialog(int index);
  void NPCNextDialog();
  void NPCPrevDialog();
  void NPCCloseAll();
  void NPCStopSpeak() { object().SendUpward("NPCStopSpeaking"); }
  void NPCAbadonJayQuest();
  void NPCAddFollower() {}

  // --- accepting and setting off (npc_quest_list_trips.cpp)
  void NPCTeleportRace();
  void NPCTeleportWarSpace();
  void NPCTeleportBox();
  void NPCTeleportBoxFinal();
  void NPCTeleportUFO();

  // --- asking first
  void OnHit() { hitted = true; }
  void ResetAskingTime();

  void enabled() override;
  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  void makeMark();
  void makeAskingSign();
  void closeWhatCannotBeAskedAnyMore() const;
  bool isPlayerNear() const;
  void countDownToAsking();
  void UpdateQuest(const QuestRef& quest);

  void prepareAcceptance(const QuestRef& quest);
  void begin(const QuestRef& quest);
  void deliver(const QuestRef& quest, bool isTold = true);
  void remind(const NPCQuestInstance& quest);
  void thank(const NPCQuestInstance& quest);
  void say(const std::vector<NPCDialog>& dialogs, const std::string& key, float delay = 0);
  static Routine playDialogDelay(std::vector<NPCDialog> dialogs, std::string key, float delay);

  bool isWorking = false;  // it has asked, and waits for the player to leave
  Ref<WaitingAsk> waitingAsk;
  bool hitted = false;
};
