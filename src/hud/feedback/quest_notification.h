#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/objects/component.h"

class GUIObjective;
struct NPCQuestInstance;
struct QuestObjective;

// What the tracked quest asks for, a row an objective. When it is done, another running quest takes its place. Above it
// stands what only has to be handed in, below it the next step of the errands that are nearest after it, as far as
// there is room. Rows that lie over somebody's name, sign or words fade away.
class QuestNotification : public Component {
 public:
  Ref<::GUIObjective> GUIObjective;  // template
  std::vector<Ref<::GUIObjective>> Keyset;
  int MostRows = 3;

  void AddNotificationQuest(std::shared_ptr<NPCQuestInstance> quest);
  void Clear();
  void ClearAllNotification() { Clear(); }

  void frame() override;

 private:
  bool areAllPassed();
  void dropCompleted();
  size_t arrangeTracked(size_t from, size_t room);
  void arrange();
  void addMissing(const std::vector<std::shared_ptr<NPCQuestInstance>>& next);
  void lookWhatIsCovered();
  void fade();
  void tellOfMore() const;
  std::vector<Ref<::GUIObjective>> rows() const;
  Ref<::GUIObjective> add(const QuestObjective& objective, const std::shared_ptr<NPCQuestInstance>& quest,
                          size_t index);

  std::vector<Ref<::GUIObjective>> others_;
  size_t rowless_ = 0;  // errands for which there was no room
  float sinceLook_ = 0, sinceGlance_ = 0;

  static constexpr int kAllClear = 1000;
  int clearRows_ = kAllClear;  // from the top, before the first that lies over something...
  int looksClear_ = 0;         // ... and as often in a row there were more

  std::string questKeyTmp_, notificationTmp_;  // seen last, and the one after which the focus has moved on
};
