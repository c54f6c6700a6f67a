#include "hud/feedback/quest_notification.h"

#include <algorithm>

#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/ui/rows.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/gui_objective.h"

DESCRIBE(QuestNotification, Component) {
  FIELDS(GUIObjective, MostRows)
  METHODS(Clear, ClearAllNotification)
}

void QuestNotification::AddNotificationQuest(std::shared_ptr<NPCQuestInstance> quest) {
  if (!quest) return;
  Clear();
  Quorvel.ShowQuestKey = quest->QuestKey;
  for (const QuestObjective& objective : quest->Objective) {
    const Ref<::GUIObjective> row = add(objective, quest, Keyset.size());
    if (!row) break;
    Keyset.push_back(row);
  }
  if (Quorvel.playerQuest) Quorvel.playerQuest->QuestTracked = quest;
  showOtherErrands();
}

Ref<::GUIObjective> QuestNotification::add(const QuestObjective& objective,
                                           const std::shared_ptr<NPCQuestInstance>& quest, size_t index) {
  const Ref<::GUIObjective> row = Rows::Add(object(), GUIObjective);
  if (!row) return row;
  row->QuestKey = row->currentQuestKey = quest->QuestKey;
  row->Index = static_cast<int>(index);
  row->OpenType(objective, quest);
  return row;
}

void QuestNotification::Clear() {
  for (auto* rows : {&Keyset, &others_})
    for (const Ref<::GUIObjective>& row : std::exchange(*rows, {}))
      if (row) row->object().Destroy();
}

// When all is together, each row would send the player to the same person: one is enough.
size_t QuestNotification::foldTracked() {
  const bool isMet = Quorvel.playerQuest->IsObjectivePassed(Quorvel.playerQuest->QuestTracked);
  const size_t rows = isMet ? 1 : Keyset.size();
  for (size_t i = 0; i < Keyset.size(); ++i)
    if (Keyset[i]) Keyset[i]->object().Show(i < rows);
  return rows;
}

void QuestNotification::showOtherErrands() {
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (!log || Keyset.empty()) return;
  const size_t above = foldTracked();
  std::vector<std::pair<QuestRef, const QuestObjective*>> next;
  for (const QuestRef& quest : log->NearestFirst()) {
    if (above + next.size() >= static_cast<size_t>(MostRows)) break;
    if (quest == log->QuestTracked || quest->Objective.empty()) continue;
    const auto open = std::ranges::find_if_not(
        quest->Objective, [&](const QuestObjective& one) { return log->ProgressOf(one, quest->QuestKey).IsMet; });
    next.emplace_back(quest, open == quest->Objective.end() ? &quest->Objective.front() : &*open);
  }
  const auto isShown = [](const Ref<::GUIObjective>& row, const auto& errand) {
    return row && row->MyQuest == errand.first && row->currentObjective &&
           row->currentObjective->Key == errand.second->Key;
  };
  if (!std::ranges::equal(others_, next, isShown)) {
    for (const Ref<::GUIObjective>& row : std::exchange(others_, {}))
      if (row) row->object().Destroy();
    for (const auto& [quest, objective] : next)
      if (const Ref<::GUIObjective> row = add(*objective, quest, 0)) others_.push_back(row);
  }
  for (size_t i = 0; i < others_.size(); ++i) others_[i]->Index = static_cast<int>(above + i);
}

void QuestNotification::frame() {
  const Ref<PlayerQuestsManager> quests = Quorvel.playerQuest;
  if (!quests) return;
  if (IsDue(sinceLook_, 0.5f)) showOtherErrands();
  const bool movesOn = areAllPassed() && std::exchange(notificationTmp_, questKeyTmp_) != questKeyTmp_;
  dropCompleted();
  if (!Keyset.empty()) {
    if (movesOn) quests->FocusToNextSuccessQuest();
  } else if (auto running = quests->Running(); !running.empty()) {
    AddNotificationQuest(running.back());
  }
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
