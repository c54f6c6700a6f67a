#include "quests/log/quest_focus.h"

#include <algorithm>

#include "items/inventory/character_inventory.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/player_quests_manager.h"

namespace {
bool awaitsQuestOf(const QuestObjective& objective, const Bystander& npc) {
  return objective.Is(QuestObjectiveType::Complete) && OwnerOf(objective.Key) == npc.Key;
}

bool isReletiveQuest(const QuestRef& quest, const Bystander& npc) {
  return std::ranges::any_of(quest->Objective, [&](const QuestObjective& o) { return awaitsQuestOf(o, npc); });
}

bool isItemsNPCHas(const QuestRef& quest, const Bystander& npc) {
  return npc.Goods &&
         std::ranges::any_of(quest->Objective, [&](const QuestObjective& o) { return npc.Goods->IsHasItem(o.Key); });
}
}  // namespace

QuestRef QuestFocus::Choose() const {
  Candidates candidates = takenByMarked();
  if (candidates.empty()) candidates = awaitingMarked();
  if (candidates.empty()) candidates = awaitingAimedAt();
  if (!candidates.empty()) return std::ranges::min(candidates, {}, &QuestSuccessDistance::Distance).Quest;

  if (const QuestRef met = getLastQuestSuccess(); met && IsAbout(OwnerOf(met->QuestKey))) return met;
  bool isBlocked = false;
  if (const QuestRef here = nextStepHere(isBlocked)) return here;
  if (const QuestRef any = anyWithPeopleAbout(isBlocked)) return any;
  return Quests.InCompleteQuest.empty() ? nullptr : Quests.InCompleteQuest.back().QuestInstance;
}

// --- quests that somebody here has to do with

bool QuestFocus::isAnyReturned() const {
  for (const QuestRef& quest : Quests.Running())
    for (const Bystander& npc : People)
      if (OwnerOf(quest->QuestKey) == npc.Key && isReletiveQuest(quest, npc) && Quests.IsObjectivePassed(quest))
        return true;
  return false;
}

QuestFocus::Candidates QuestFocus::takenByMarked() const {
  Candidates found;
  if (isAnyReturned()) return found;
  const std::vector<QuestRef> quests = Quests.NewestFirst();
  for (const Bystander& npc : People)
    if (npc.ShowsMark)
      for (const QuestRef& quest : quests)
        if (!Quests.IsQuestCompleted(quest) && (OwnerOf(quest->QuestKey) == npc.Key || isReletiveQuest(quest, npc)))
          found.push_back({quest, npc.Distance, npc.Key});
  return found;
}

QuestFocus::Candidates QuestFocus::awaitingMarked() const {
  Candidates found;
  const std::vector<QuestRef> quests = Quests.NewestFirst();
  for (const Bystander& npc : People)
    if (npc.ShowsMark)
      for (const QuestRef& quest : quests) {
        if (Quests.IsQuestCompleted(quest) || Quests.IsObjectivePassed(quest)) continue;
        for (const QuestObjective& objective : quest->Objective)
          if (awaitsQuestOf(objective, npc) && !Quests.IsQuestCompleted(objective.Key))
            found.push_back({quest, npc.Distance, npc.Key});
      }
  return found;
}

QuestFocus::Candidates QuestFocus::awaitingAimedAt() const {
  Candidates found;
  const std::vector<QuestRef> quests = Quests.NewestFirst();
  for (const Bystander& npc : People)
    if (npc.IsAimedAt)
      for (const QuestRef& quest : quests)
        for (const QuestObjective& objective : quest->Objective) {
          const bool sellsIt = objective.Is(QuestObjectiveType::Item) && isItemsNPCHas(quest, npc);
          if (sellsIt) found.clear();
          if (sellsIt || awaitsQuestOf(objective, npc)) found.push_back({quest, npc.Distance, npc.Key});
        }
  return found;
}

// --- where nobody has

QuestRef QuestFocus::getLastQuestSuccess() const {
  const auto namesAcquaintance = [this](const QuestObjective& objective) {
    const std::string key = OwnerOf(objective.Key);
    return std::ranges::count(People, key, &Bystander::Key) > 0 &&
           std::ranges::count(Quests.Completed, key, OwnerOf) > 0;
  };
  for (const QuestRef& quest : Quests.NewestFirst())
    if (Quests.IsObjectivePassed(quest) && std::ranges::any_of(quest->Objective, namesAcquaintance)) return quest;
  return {};
}

QuestRef QuestFocus::nextStepHere(bool& isBlocked) const {
  for (const QuestRef& quest : Quests.NewestFirst()) {
    if (Quests.IsObjectivePassed(quest)) continue;
    for (const QuestObjective& objective : quest->Objective) {
      if (!IsOnMapHere(objective.Key)) continue;
      const bool isQuest = objective.Is(QuestObjectiveType::Complete), isItem = objective.Is(QuestObjectiveType::Item);
      if (IsAbout(isQuest  ? OwnerOf(objective.Key)
                  : isItem ? NPCManager::IsWhoSellingThings(objective.Key)
                           : objective.Key))
        return quest;
      isBlocked = true;
      if (!isQuest) break;
    }
  }
  return {};
}

QuestRef QuestFocus::anyWithPeopleAbout(bool isBlocked) const {
  const QuestRef& tracked = Quests.QuestTracked;
  if (tracked && !isBlocked && IsAbout(OwnerOf(tracked->QuestKey))) return tracked;
  for (const QuestRef& quest : Quests.NewestFirst()) {
    const bool isGiverAbout = IsAbout(OwnerOf(quest->QuestKey));
    const auto canBeDone = [&](const QuestObjective& objective) {
      return objective.Is(QuestObjectiveType::Complete) ? IsAbout(OwnerOf(objective.Key))
                                                        : isGiverAbout && quest->Level <= 0;
    };
    if (Quests.IsObjectivePassed(quest) ? isGiverAbout : std::ranges::any_of(quest->Objective, canBeDone)) return quest;
  }
  return {};
}
