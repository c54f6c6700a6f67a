#include "world/scene/shown_when.h"

#include "core/clock/game_timer.h"
#include "core/ext/debug_gui.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(ShowOnMonth, Component) { FIELDS(MonthToShows, DayIn, DayOut, TimeStart, TimeEnd, AllTime, TargetObjects) }
DESCRIBE(ShowOnMonthShirt, Component) { FIELDS(MonthToShow, DayIn, DayOut, Elements) }
DESCRIBE(ShowIfEvented, Component) { FIELDS(Evented, Show, ObjectsTarget) }
DESCRIBE(ShowIfKilled, Component) { FIELDS(Key, Show, ObjectsTarget) }
DESCRIBE(ShowWhenQuest, Component) { FIELDS(InCompleteKey, CompleteKey, OnUpdate, OBJ, Enabled, UntilMet) }
DESCRIBE(RemoveIfBossKilled, Component) { FIELDS(Objects, IsEnabled) }
DESCRIBE(RemoveOnTime, Component) { FIELDS(DelayToRemove) }
DESCRIBE(RemoveAfterBlocked, Component) {}
DESCRIBE(AfterKilled, Component) {
  FIELDS(TargetName, Method)
  METHODS(OnDead)
}
DESCRIBE(ShowIfHasBlood, Component) {}
DESCRIBE(EnableGroupDelay, Component) { FIELDS(Objects, Enable, Delay) }

// --- by the calendar

static bool isDayOfMonth(int month, int firstDay, int lastDay) {
  if (!Quorvel.timer) return false;
  const GameDate& date = Quorvel.timer->WorldDate;
  return date.Month + 1 == month && date.Day >= firstDay && date.Day <= lastDay;
}

void ShowOnMonth::started() { ShowAll(TargetObjects, false); }
void ShowOnMonth::frame() { ShowAll(TargetObjects, isItsTime()); }

bool ShowOnMonth::isItsTime() const {
  if (std::ranges::none_of(MonthToShows, [this](int month) { return isDayOfMonth(month, DayIn, DayOut); }))
    return false;
  const float hour = Quorvel.timer->WorldDate.deltaHour;
  return AllTime || hour >= TimeStart || hour <= TimeEnd;
}

void ShowOnMonthShirt::created() { ShowAll(Elements, false); }
void ShowOnMonthShirt::frame() { ShowAll(Elements, isDayOfMonth(MonthToShow, DayIn, DayOut - 1)); }

// --- by the story

void ShowIfEvented::frame() { ShowAll(ObjectsTarget, HasHappened(Evented) == Show); }

void ShowIfKilled::enabled() { ShowAll(ObjectsTarget, !Show); }

void ShowIfKilled::lateFrame() {
  if (Quorvel.playerManager && Quorvel.playerQuest) ShowAll(ObjectsTarget, Quorvel.playerQuest->IsKilled(Key));
}

void ShowWhenQuest::started() {
  if (OBJ)
    OBJ->Show(!Enabled);
  else
    OBJ = object().Child(0);
}

void ShowWhenQuest::frame() {
  constexpr int kFirstLooks = 5;
  if (looks_ < kFirstLooks)
    ++looks_;
  else if (!OnUpdate)
    return;
  if (isDue()) Show(OBJ, Enabled);
}

bool ShowWhenQuest::isDue() const {
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (!log) return false;
  const QuestRef running = log->GetIncompleteQuest(InCompleteKey);
  return (running && !(UntilMet && log->IsObjectivePassed(running))) || log->IsQuestCompleted(CompleteKey);
}

void RemoveIfBossKilled::frame() {
  if (Quorvel.IsBossKilled()) ShowAll(Objects, IsEnabled);
}

void AfterKilled::OnDead() {
  if (const Ref<Object> target = Find::Named(TargetName)) target->SendUpward(Method);
}

// --- by settings, time and place

void RemoveAfterBlocked::frame() {
  constexpr float kReach = 20;
  if (Quorvel.ShowDebugObj) DebugGUI::DrawDirection(object().Position(), {0, -1}, kReach, Colors::Red, 0.03f, 0.02f);
  for (const RayHit& hit : Physics::RayAll(object().Position().xy(), {0, -1}, kReach))
    if (hit.HitObject->HasTag("Blocker")) object().Hide();
}

void ShowIfHasBlood::enabled() {
  if (!Quorvel.HasBlood) object().Hide();
}

void EnableGroupDelay::started() {
  Actived = false;
  Run(Later(Delay, [this] {
    ShowAll(Objects, Enable);
    Actived = true;
  }));
}
