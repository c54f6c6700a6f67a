#include "quests/log/player_quests_manager.h"

#include <algorithm>

#include "core/clock/game_timer.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/texts.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "persistence/game_save.h"
#include "quests/achievements/achievement_system.h"
#include "quests/log/npc_quest_list.h"

DESCRIBE(PlayerQuestsManager, Component) {
  FIELDS(PopSFX, EnemyKeyWithOutClosed)
  METHODS(FocusToNextSuccessQuest)
}

// --- running

std::vector<QuestRef> PlayerQuestsManager::Running() const {
  std::vector<QuestRef> quests;
  quests.reserve(InCompleteQuest.size());
  for (const QuestInProcess& running : InCompleteQuest)
    if (running.QuestInstance) quests.push_back(running.QuestInstance);
  return quests;
}

std::vector<QuestRef> PlayerQuestsManager::NewestFirst() const {
  const std::vector<QuestRef> quests = Running();
  return {quests.rbegin(), quests.rend()};
}

void PlayerQuestsManager::StartAcceptQuest(const QuestRef& quest) {
  if (!quest || IsQuestInComplete(quest)) return;
  if (Quorvel.playerManager) Quorvel.playerManager->StartJay();
  Contact = keptVisits();
  AddQuestToIncompleteList(quest);
  ApplyContact(quest->NPCKey);
}

void PlayerQuestsManager::RemoveIncompleteQuest(const QuestRef& quest) {
  if (quest) RemoveIncompltedKey(quest->QuestKey);
}

void PlayerQuestsManager::RemoveIncompltedKey(std::string_view key) {
  const auto found = std::ranges::find_if(InCompleteQuest, [&](const QuestInProcess& running) {
    return running.QuestInstance && running.QuestInstance->QuestKey == key;
  });
  if (found != InCompleteQuest.end()) InCompleteQuest.erase(found);
}

QuestRef PlayerQuestsManager::GetCurrentIncompleteQuest(std::string_view npcKey) const {
  for (const QuestRef& quest : Running())
    if (Texts::Contains(quest->QuestKey, npcKey)) return quest;
  return {};
}

QuestRef PlayerQuestsManager::GetIncompleteQuest(std::string_view questKey) const {
  for (const QuestRef& quest : Running())
    if (quest->QuestKey == questKey) return quest;
  return {};
}

bool PlayerQuestsManager::IsStillSame(std::string_view questKey) const {
  return Texts::Contains(questKey, LatestNPCKey);
}

void PlayerQuestsManager::CompleteCurrentAskingQuest() {
  if (CurrentAskingQuest) object().SendUpward("OnQuestCompleted", Argument::Record(*CurrentAskingQuest));
}

// --- done

bool PlayerQuestsManager::IsQuestCompleted(std::string_view questKey) const {
  // Every giver asks this many times a frame; most keys differ in their first letter.
  const char first = questKey.empty() ? '\0' : questKey.front();
  return std::ranges::any_of(Completed,
                             [&](const std::string& key) { return *key.c_str() == first && key == questKey; });
}

// The bag alone is saved at many moments. Were the quest not saved before, a killed game would pay its reward again.
static Routine saveAfterThisFrame() {
  co_await GameSave::Restored();
  co_await EndOfFrame();
  if (Quorvel.playerManager) Quorvel.playerManager->SaveAtOnce();
}

void PlayerQuestsManager::AddCompletedQuestToList(const QuestRef& quest) {
  Run(saveAfterThisFrame());
  if (IsQuestCompleted(quest)) return;  // a job marks its own quest
  Completed.push_back(quest->QuestKey);
  const Ref<NPCCharacter> npc = NPCManager::FindSceneNPCByNPCKey(quest->NPCKey);
  if (const Ref<NPCQuestList> giver = npc ? npc->Get<NPCQuestList>() : nullptr) giver->ContactCount = -2;
}

void PlayerQuestsManager::AddCompleteKey(std::string_view key) { Ext::AddOnce(Completed, key); }

void PlayerQuestsManager::RemoveCompletedQuest(std::string_view key) { Ext::RemoveFirst(Completed, key); }

// --- each frame

void PlayerQuestsManager::frame() {
  if (Input::WasKeyPressed("Mouse middle")) FocusToNextSuccessQuest();
  if (!Quorvel.IsPlayable || !Quorvel.IsPlaying) return;
  endQuestsOfOtherMonths();
  announceMetQuests();
}

void PlayerQuestsManager::endQuestsOfOtherMonths() {
  if (!Quorvel.timer) return;
  std::vector<QuestRef> over;
  for (const QuestRef& quest : Running())
    if (quest->MonthNeeded != 0 && quest->MonthNeeded != Quorvel.timer->MonthInYear + 1 && !quest->IsFast())
      over.push_back(quest);
  for (const QuestRef& quest : over) {
    QuestAbadonned(quest);
    tellItsMonthIsOver(*quest);
  }
}

void PlayerQuestsManager::announceMetQuests() {
  for (const QuestRef& quest : Running()) {
    if (Ext::Has(questKeyObjectivePassed, quest->QuestKey) || !IsObjectivePassed(quest)) continue;
    ShowSuccessObjectiveActionText(quest);
    questKeyObjectivePassed.push_back(quest->QuestKey);
  }
}

void PlayerQuestsManager::lateFrame() {
  countGhosts();
  if (DelayPassingQuest > 0) DelayPassingQuest -= Clock::RealFrameTime();
}

void PlayerQuestsManager::countGhosts() {
  using namespace std::string_view_literals;
  int64_t ghosts = 0;
  for (const KilledTask& task : Killed)  // each errand keeps a tally of its own as well
    if (task.QuestKey.empty() &&
        (task.TargetKey == "TANI"sv || task.TargetKey == "POB"sv || task.TargetKey == "STING"sv))
      ghosts += std::max(task.Count, 1);
  GhostKillCount = Numbers::ToInt(static_cast<double>(ghosts));
  if (GhostKillCount > 3) Achieve("ACHIEVEMENT_1_14");
}
