#include "hud/feedback/quest_notification.h"

#include <algorithm>

#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/time/clock.h"
#include "engine/ui/rows.h"
#include "hud/player_hud.h"
#include "hud/widgets/overhead.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/gui_objective.h"
#include "world/interaction/option_menu.h"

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
  arrange();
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

// When all is together, each row would send the player to the same person: one is enough. Where there isn't room for
// all, what is still open goes first.
size_t QuestNotification::arrangeTracked(size_t from, size_t room) {
  const PlayerQuestsManager& log = *Quorvel.playerQuest;
  const bool isMet = log.IsObjectivePassed(log.QuestTracked);
  size_t shown = 0;
  for (const Ref<::GUIObjective>& row : Keyset) {
    if (!row) continue;
    const bool isOpen = !isMet && !log.ProgressOf(*row->currentObjective, row->QuestKey).IsMet;
    const bool fits = isMet ? shown == 0 : shown < room && (isOpen || Keyset.size() <= room);
    row->object().Show(fits);
    if (fits) row->Index = static_cast<int>(from + shown++);
  }
  return shown;
}

void QuestNotification::arrange() {
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (!log || Keyset.empty()) return;
  // Whoever keeps other hours can't take it now.
  const auto canBeHandedIn = [&](const QuestRef& quest) {
    return log->IsObjectivePassed(quest) && Quorvel.npcManger &&
           Quorvel.npcManger->IsNPCInTime(OwnerOf(quest->QuestKey));
  };
  std::vector<QuestRef> next = log->NearestFirst();
  std::erase_if(next, [&](const QuestRef& quest) { return quest == log->QuestTracked || quest->Objective.empty(); });
  std::ranges::stable_partition(next, canBeHandedIn);

  const size_t most = static_cast<size_t>(MostRows);
  const size_t above =
      canBeHandedIn(log->QuestTracked) ? 0 : std::min<size_t>(std::ranges::count_if(next, canBeHandedIn), most - 1);
  const size_t tracked = arrangeTracked(above, most - above);
  const size_t shown = std::min(next.size(), most - tracked);
  rowless_ = next.size() - shown;
  next.resize(shown);
  addMissing(next);
  for (size_t i = 0; i < others_.size(); ++i) others_[i]->Index = static_cast<int>(i < above ? i : i + tracked);
}

void QuestNotification::addMissing(const std::vector<QuestRef>& next) {
  const PlayerQuestsManager& log = *Quorvel.playerQuest;
  const auto nextStep = [&](const QuestRef& quest) -> const QuestObjective& {
    const auto open = std::ranges::find_if_not(
        quest->Objective, [&](const QuestObjective& one) { return log.ProgressOf(one, quest->QuestKey).IsMet; });
    return open == quest->Objective.end() ? quest->Objective.front() : *open;
  };
  const auto isShown = [&](const Ref<::GUIObjective>& row, const QuestRef& quest) {
    return row && row->MyQuest == quest && row->currentObjective && row->currentObjective->Key == nextStep(quest).Key;
  };
  if (std::ranges::equal(others_, next, isShown)) return;
  for (const Ref<::GUIObjective>& row : std::exchange(others_, {}))
    if (row) row->object().Destroy();
  for (const QuestRef& quest : next)
    if (const Ref<::GUIObjective> row = add(nextStep(quest), quest, 0)) others_.push_back(row);
}

std::vector<Ref<::GUIObjective>> QuestNotification::rows() const {
  std::vector<Ref<::GUIObjective>> seen;
  for (const auto* part : {&Keyset, &others_})
    std::ranges::copy_if(*part, std::back_inserter(seen),
                         [](const auto& row) { return row && row->object().IsShown(); });
  std::ranges::sort(seen, {}, [](const auto& row) { return row->Index; });
  return seen;
}

// They go at once, with all below them, and come back when the place has been clear for a moment: people pass by.
void QuestNotification::lookWhatIsCovered() {
  constexpr int kMoment = 10;
  const Ref<Canvas> canvas = Canvas::Of(object());
  if (!canvas) return;
  std::vector<Box> signs = Overhead::AllSeen();
  for (Box& sign : signs) {
    const Vec2 low = canvas->FromWorld(sign.min);
    sign = {low, canvas->FromWorld(sign.Max()) - low};
  }
  if (Quorvel.HUD)
    for (const Ref<GUIObjectOptions>& option : Quorvel.HUD->OptionDraws)
      if (option) signs.push_back(option->Get<UiRect>()->CanvasBox());
  const auto covers = [&](const Ref<::GUIObjective>& row) {
    const Box place = row->Get<UiRect>()->CanvasBox();
    return std::ranges::any_of(signs, [&](const Box& sign) { return place.Overlaps(sign); });
  };
  const std::vector<Ref<::GUIObjective>> seen = rows();
  const auto covering = std::ranges::find_if(seen, covers);
  const int clear = covering == seen.end() ? kAllClear : static_cast<int>(covering - seen.begin());
  looksClear_ = clear > clearRows_ ? looksClear_ + 1 : 0;
  if (clear < clearRows_ || looksClear_ >= kMoment) clearRows_ = clear;
}

void QuestNotification::fade() {
  constexpr float kSpeed = 8;
  for (const Ref<::GUIObjective>& row : rows()) {
    UiGroup& whole = *row->object().Need<UiGroup>();
    whole.CatchesTouches = row->Index < clearRows_;
    const float step = kSpeed * Clock::FrameTime();
    whole.Alpha = std::clamp(whole.Alpha + (whole.CatchesTouches ? step : -step), 0.0f, 1.0f);
  }
}

void QuestNotification::tellOfMore() const {
  const std::vector<Ref<::GUIObjective>> all = rows();
  const size_t seen = std::min(all.size(), static_cast<size_t>(clearRows_)), more = rowless_ + all.size() - seen;
  for (size_t i = 0; i < all.size(); ++i) {
    const Ref<Label> number = all[i]->More;
    if (!number) continue;
    number->object().Parent()->Show(more > 0 && i + 1 == seen);
    number->SetText(Str("+", more));
  }
}

void QuestNotification::frame() {
  const Ref<PlayerQuestsManager> quests = Quorvel.playerQuest;
  if (!quests) return;
  if (IsDue(sinceLook_, 0.5f)) arrange();
  if (IsDue(sinceGlance_, 0.1f)) lookWhatIsCovered();
  fade();
  tellOfMore();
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
