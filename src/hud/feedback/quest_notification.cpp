#include "hud/feedback/quest_notification.h"

#include "core/quorvel.h"
#include "engine/ui/rows.h"
#include "engine/ui/ui_rect.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/gui_objective.h"

DESCRIBE(QuestNotification, Component) {
  FIELDS(GUIObjective)
  METHODS(Clear, ClearAllNotification)
}

void QuestNotification::AddNotificationQuest(std::shared_ptr<NPCQuestInstance> quest) {
  if (!quest) return;
  Clear();
  Quorvel.ShowQuestKey = quest->QuestKey;
  for (const QuestObjective& objective : quest->Objective) {
    const Ref<::GUIObjective> row = Rows::Add(object(), GUIObjective);
    if (!row) break;
    row->QuestKey = row->currentQuestKey = quest->QuestKey;
    row->Index = static_cast<int>(Keyset.size());
    row->OpenType(objective, quest);
    Keyset.push_back(row);
  }
  if (Quorvel.playerQuest) Quorvel.playerQuest->QuestTracked = quest;
}

void QuestNotification::Clear() {
  for (const Ref<::GUIObjective>& row : std::exchange(Keyset, {}))
    if (row) row->object().Destroy();
}

void QuestNotification::frame() {
  const Ref<PlayerQuestsManager> quests = Quorvel.playerQuest;
  if (!quests) return;
  const bool movesOn = areAllPassed() && std::exchange(notificationTmp_, questKeyTmp_) != questKeyTmp_;
  dropCompleted();
  if (!Keyset.empty()) {
    if (movesOn) quests->FocusToNextSuccessQuest();
  } else if (auto running = quests->Running(); !running.empty()) {
    AddNotificationQuest(running.back());
  }
  fitHeight();
}

// What hangs below the rows keeps clear of them.
void QuestNotification::fitHeight() {
  const Ref<UiRect> column = Get<UiRect>(), last = Keyset.empty() ? nullptr : Keyset.back()->Get<UiRect>();
  if (column) column->SetHeight(last ? last->Height() - last->LocalPosition().y : 0);
}

bool QuestNotification::areAllPassed() {
  bool arePassed = true;
  for (const Ref<::GUIObjective>& row : Keyset) {
    if (!row) continue;
    questKeyTmp_ = row->QuestKey;
    arePassed = arePassed && (!row->Passed || row->Passed->IsShown());
  }
  return arePassed;
}

void QuestNotification::dropCompleted() {
  std::erase_if(Keyset, [](const Ref<::GUIObjective>& row) {
    const bool isOver = !row || Quorvel.playerQuest->IsCompleted(row->QuestKey);
    if (isOver && row) row->object().Destroy();
    return isOver;
  });
}
