#pragma once
#include <string>
#include <vector>

#include "quests/log/quest_records.h"

// What somebody has to ask of the player.
class NPCQuestList : public Component {
 public:
  std::vector<Shared<NPCQuestInstance>> QuestAll;  // first come, first offered
  std::vector<NPCDialog> NothingToDo;
  int ContactCount = 0;
  float timeAskingFirstDelayTmp = 0, AskingDelay = 0.1f;

  Ref<Object> MyNotiObj;  // the mark

  bool QuestCompletedCount(int max) const { return max <= 0; }
  void ResetAskingTime() {
    timeAskingFirstDelayTmp = 0;
    isWorking_ = false;
  }

 private:
  bool isWorking_ = false;
};
