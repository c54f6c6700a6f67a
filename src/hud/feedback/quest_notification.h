#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/objects/component.h"

class GUIObjective;
struct NPCQuestInstance;

// What the tracked quest asks for, a row an objective. When it is done, another running quest takes its place.
class QuestNotification : public Component {
 public:
  Ref<::GUIObjective> GUIObjective;  // template
  std::vector<Ref<::GUIObjective>> Keyset;

  void AddNotificationQuest(std::shared_ptr<NPCQuestInstance> quest);
  void Clear();
  void ClearAllNotification() { Clear(); }

  void frame() override;

 private:
  bool areAllPassed();
  void dropCompleted();
  void fitHeight();

  std::string questKeyTmp_, notificationTmp_;  // seen last, and the one after which the focus has moved on
};
