#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/objects/component.h"

class GUIObjective;
struct NPCQuestInstance;
struct QuestObjective;

// What the tracked quest asks for, a row an objective. When it is done, another running quest takes its place. Below it
// stands the next step of the errands that are nearest after it, as far as there is room.
class QuestNotification : public Component {
 public:
  Ref<::GUIObjective> GUIObjective;  // template
  std::vector<Ref<::GUIObjective>> Keyset;
  int MostRows = 3;  // which the other errands don't go beyond

  void AddNotificationQuest(std::shared_ptr<NPCQuestInstance> quest);
  void Clear();
  void ClearAllNotification() { Clear(); }

  void frame() override;

 private:
  bool areAllPassed();
  void dropCompleted();
  size_t foldTracked();
  void showOtherErrands();
  Ref<::GUIObjective> add(const QuestObjective& objective, const std::shared_ptr<NPCQuestInstance>& quest,
                          size_t index);

  std::vector<Ref<::GUIObjective>> others_;
  float sinceLook_ = 0;

  std::string questKeyTmp_, notificationTmp_;  // seen last, and the one after which the focus has moved on
};
