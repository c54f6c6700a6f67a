#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/timers.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/inventory/item_in_need.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/achievements/achievement_system.h"
#include "quests/dialog/gui_dialog.h"
#include "quests/log/player_quests_manager.h"
#include "quests/log/quest_bikes.h"

// Whether objectives are met, and the three tallies that they count: kills, talks and the times of acceptance.

namespace {
constexpr float kNearKill = 10;  // units from the player

ObjectiveProgress counted(int64_t have, int64_t need) { return {have, need, have >= need}; }
ObjectiveProgress doneOrNot(bool isDone) { return counted(isDone, 1); }

// Only plain things are handed over.
bool wouldCostForged(const CharacterInventory& bag, const QuestObjective& objective) {
  if (!objective.Item->CanUpgrade) return false;
  ItemInNeedChoosed given;
  bag.GetItemSlot(objective.Item, objective.Num, given);
  return !given.Collector.empty() && given.Collector.back()->IsForged();
}

ObjectiveProgress itemProgress(const QuestObjective& objective) {
  if (QuestBikes::Is(objective.Item)) return counted(QuestBikes::Count(), objective.Num);
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!objective.Item || !bag) return {0, objective.Num, true};
  return counted(wouldCostForged(*bag, objective) ? 0 : bag->GetItemNumber(objective.Item), objective.Num);
}

bool hasFasted() {
  return Quorvel.playerManager && Quorvel.playerManager->MeatEatedCount() == 0 && Quorvel.timer &&
         Quorvel.timer->MonthInYear != kMeatlessMonth;
}

int64_t secondsSince(int64_t time) {
  const int64_t now = GameNow();
  return Numbers::ToInt64(static_cast<double>(now) - static_cast<double>(time));
}

// When a quest is accepted or delivered, all talks are forgotten; the running quests keep theirs under this key. Older
// saves hold "person@errand" with another meaning.
std::string keyOfVisit(std::string_view npcKey, std::string_view questKey) { return Str(npcKey, '+', questKey); }

bool fightsWithSwordAndShield(const CharacterInventory& bag) {
  const Ref<ItemData> held = bag.GetCarryItem();
  const Ref<ItemEquip> otherHand = bag.GetSecondaryEquip();
  const Ref<ItemData> shield = otherHand && otherHand->Collector ? otherHand->Collector->Item : nullptr;
  return held && held->Mod.UseType == DoActionType::MeleeAttack && shield && shield->Mod.Defend >= 1;
}

void praiseKill(std::string_view target) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (bag && fightsWithSwordAndShield(*bag) && Facade::IsKillSomething(target)) Achieve("ACHIEVEMENT_1_8");
  Achieve(AchievementSystem::TrophyFor(target));
}
}  // namespace

bool PlayerQuestsManager::IsObjectivePassed(const QuestRef& quest) const {
  if (!quest || DelayPassingQuest > 0) return false;
  if (!quest->PassedEventKey.empty() && HasHappened(quest->PassedEventKey)) return true;
  return std::ranges::all_of(
      quest->Objective, [&](const QuestObjective& objective) { return ProgressOf(objective, quest->QuestKey).IsMet; });
}

ObjectiveProgress PlayerQuestsManager::ProgressOf(const QuestObjective& objective, std::string_view questKey) const {
  const std::string& key = objective.Key;
  const Ref<PlayerManager>& life = Quorvel.playerManager;
  switch (objective.ObjectiveType) {
    using enum QuestObjectiveType;
    case Item:
      return itemProgress(objective);
    case Kill:
      return {GetKillCount(questKey, key), objective.Num, CheckKillCount(questKey, key, objective.Num)};
    case Contact:
      return doneOrNot(CheckContact(key) || CheckContact(keyOfVisit(key, questKey)));
    case Complete:
      return doneOrNot(IsQuestCompleted(key));
    case Money:
      return counted(Played::Inventory() ? Played::Inventory()->Money : 0, objective.Num);
    case Reached:
      return doneOrNot(life && life->IsReached(key));
    case Event:
      return doneOrNot(life && life->IsEvented(key));
    case Relationship:
      return counted(Quorvel.relationshipManager ? Quorvel.relationshipManager->GetRelationLevel(key) : -1,
                     objective.Num);
    case Wait:
      return {secondsSince(GetQuestOnTime(questKey)), objective.Num, IsOnTime(objective.Num, questKey)};
    case Follow:
      return doneOrNot(Quorvel.npcManger && Quorvel.npcManger->IsFollowing(key));
    case Jay:
      return doneOrNot(hasFasted());
    case All:
      break;
  }
  return doneOrNot(true);
}

void PlayerQuestsManager::ResetObjective(const QuestRef& quest) {
  if (!quest) return;
  for (const QuestObjective& objective : quest->Objective) {
    if (objective.Is(QuestObjectiveType::Reached) && Quorvel.playerManager)
      Quorvel.playerManager->RemoveReached(objective.Key);
    if (objective.Is(QuestObjectiveType::Kill)) RemoveKill(objective.Key);
  }
}

// --- kills

void PlayerQuestsManager::AddKillCount(Vec3 killedPos, std::string_view targetkey, std::string_view questKey, int count,
                                       bool withoutLength) {
  praiseKill(targetkey);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->IsAlive) return;
  const bool isTooFar = !withoutLength && Distance(killedPos, player->object().Position()) > kNearKill &&
                        !Ext::Has(EnemyKeyWithOutClosed, targetkey);
  for (KilledTask& task : Killed) {
    if (task.TargetKey != targetkey || task.QuestKey != questKey) continue;
    if (!isTooFar || task.Count < 1) task.Count = Numbers::ToInt(static_cast<double>(task.Count) + count);
    return;
  }
  Killed.push_back({std::string(targetkey), std::string(questKey), count});
}

static bool counts(const KilledTask& task, std::string_view questKey, std::string_view target) {
  return task.TargetKey == target && (questKey.empty() || task.QuestKey == questKey);
}

bool PlayerQuestsManager::CheckKillCount(std::string_view questKey, std::string_view targetKey, int count) const {
  return std::ranges::any_of(
      Killed, [&](const KilledTask& task) { return task.Count >= count && counts(task, questKey, targetKey); });
}

int PlayerQuestsManager::GetKillCount(std::string_view questKey, std::string_view key) const {
  for (const KilledTask& task : Killed)
    if (counts(task, questKey, key)) return task.Count;
  return 0;
}

bool PlayerQuestsManager::IsKilled(std::string_view npckey) const {
  return std::ranges::find(Killed, npckey, &KilledTask::TargetKey) != Killed.end();
}

void PlayerQuestsManager::RemoveKill(std::string_view targetKey) {
  for (KilledTask& task : Killed)
    if (task.TargetKey == targetKey) task.Count = 0;
}

void PlayerQuestsManager::RemoveKilled(std::string_view key) {
  if (const auto found = std::ranges::find(Killed, key, &KilledTask::TargetKey); found != Killed.end())
    Killed.erase(found);
}

// --- talks

void PlayerQuestsManager::AddContact(std::string_view key, int count) {
  if (key == "SUNDANM") AddContact("SUNDAN", count);  // Dan has calmed down, and is still Dan
  const auto found = std::ranges::find(Contact, key, &ContactTask::NPCKey);
  if (found == Contact.end())
    Contact.push_back({std::string(key), count});
  else
    found->Count = Numbers::ToInt(static_cast<double>(found->Count) + count);
}

bool PlayerQuestsManager::CheckContactCount(std::string_view key, int count) const {
  return std::ranges::any_of(Contact,
                             [&](const ContactTask& task) { return task.NPCKey == key && task.Count >= count; });
}

bool PlayerQuestsManager::IsContacted(std::string_view key) const {
  return std::ranges::find(Contact, key, &ContactTask::NPCKey) != Contact.end();
}

bool PlayerQuestsManager::RemoveContacted(std::string_view key) {
  const auto found = std::ranges::find(Contact, key, &ContactTask::NPCKey);
  if (found == Contact.end()) return false;
  Contact.erase(found);
  return true;
}

std::vector<ContactTask> PlayerQuestsManager::keptVisits() const {
  std::vector<ContactTask> visits;
  for (const QuestRef& quest : Running())
    for (const QuestObjective& objective : quest->Objective)
      if (objective.Is(QuestObjectiveType::Contact) && ProgressOf(objective, quest->QuestKey).IsMet)
        visits.push_back({keyOfVisit(objective.Key, quest->QuestKey), 1});
  return visits;
}

void PlayerQuestsManager::OpenNPC(Ref<NPCCharacter> npc) {
  if (!npc) return;
  if (Quorvel.HUD) Quorvel.HUD->ResetBigIcon();
  Quorvel.TargetShowedOptions = npc->object();
  if (const Ref<GUIDialog> window = GUIDialog::OfGame()) window->NPCObject = npc->object();
  OpenQuestByNPC(npc);
}

void PlayerQuestsManager::OpenQuestByNPC(Ref<NPCCharacter> npc) {
  CurrentNPC = npc;
  OpenNPCQuest();
}

void PlayerQuestsManager::OpenNPCQuest() {
  if (CurrentNPC) ApplyContact(CurrentNPC->NPCKey);
}

// --- waiting

int64_t PlayerQuestsManager::GetQuestOnTime(std::string_view key) const {
  const auto found = std::ranges::find(QuestsOnTime, key, &QuestInTime::QuestKey);
  return found == QuestsOnTime.end() ? 0 : found->Time;
}

bool PlayerQuestsManager::IsOnTime(int64_t time, std::string_view questKey) const {
  return std::ranges::any_of(QuestsOnTime, [&](const QuestInTime& accepted) {
    return accepted.QuestKey == questKey && secondsSince(accepted.Time) >= time;
  });
}
