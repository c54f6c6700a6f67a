#include <algorithm>
#include <span>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/base/texts.h"
#include "engine/objects/find.h"
#include "hud/feedback/quest_notification.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/npc_character.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/dialog/action_text.h"
#include "quests/log/job_quests.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "quests/log/quest_bikes.h"

// What changes hands when a quest is accepted, delivered or given up.

namespace {
constexpr int kCloseFriends = 3;  // from this level on, only special rewards bring them closer

// An event flag, so that it is saved: the needed item of this acceptance was handed over.
std::string takenFlag(const NPCQuestInstance& quest) { return quest.QuestKey + "_TAKEN"; }

void giveExperience(const QuestReward& reward, PlayerCharacter& player) {
  player.ApplyEXP(static_cast<float>(reward.EXPgive));
  player.ApplyJobEXP(static_cast<float>(reward.EXPJobGive));
  if (Quorvel.GameMode <= 0) return;
  player.ApplyEXPPercent(reward.EXPgivePercent);
  player.ApplyJobEXPPercent(reward.EXPJobGivePercent);
}

void giveFriendship(const QuestReward& reward, const Ref<NPCCharacter>& npc) {
  const Ref<RelationshipManager> friends = Quorvel.relationshipManager;
  if (npc && friends && (reward.ForceRelation || friends->GetRelationLevel(npc->NPCKey) < kCloseFriends))
    friends->AddRelationShip(npc, static_cast<float>(reward.Relationship), true);
}

void giveMoney(const QuestReward& reward, CharacterInventory& bag) {
  if (reward.MoneyGive <= 0) return;
  bag.AddMoney(reward.MoneyGive);
  Quorvel.AddActionText("+" + Facade::ToMoneyFormat(reward.MoneyGive), GameIcon(&GameData::MoneyIcon),
                        Str("reward", Chance::Whole(0, 10)), 3, true);
}

void runRewardAction(const QuestReward& reward, const Ref<NPCCharacter>& npc) {
  if (!npc || !npc->Get<NPCQuestList>() || reward.ActionText.empty()) return;
  const ActionText action = ActionText::OfReward(reward.ActionText);
  if (!action.SendUpward(npc->object()) && !action.Value.IsNone())
    Log::Error("Nobody receives the reward \"", reward.ActionText, "\"");
  if (Quorvel.playerManager) Quorvel.playerManager->SetEvented(reward.ActionText);
}

bool giveItem(QuestReward& reward, CharacterInventory& bag) {
  if (!reward.Item) return true;
  if (QuestBikes::Is(reward.Item)) {
    bag.SpawnNPC(bag.CreatureOf(*reward.Item), reward.Num);
    return true;
  }
  reward.Num = std::max(reward.Num, 1);
  return bag.AddItemByItemData(reward.Item, reward.Num);
}
}  // namespace

// --- accepting

void PlayerQuestsManager::AcceptedQuest(const QuestRef& quest) {
  const Ref<PlayerManager> life = Quorvel.playerManager;
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!quest || !quest->ItemNeeded || !quest->RemoveItemAfterNeeded || !bag || life->IsEvented(takenFlag(*quest)))
    return;
  const bool isTaken = QuestBikes::Is(quest->ItemNeeded)
                           ? QuestBikes::Take(std::max(quest->ItemNeededCount, 1)) > 0
                           : bag->RemoveItemData(quest->ItemNeeded, quest->ItemNeededCount);
  if (isTaken) life->SetEvented(takenFlag(*quest));
}

void PlayerQuestsManager::ForgetNeededItem(const QuestRef& quest) {
  if (quest && Quorvel.playerManager) Quorvel.playerManager->RemoveEvented(takenFlag(*quest));
}

// --- delivering

bool PlayerQuestsManager::PayObjective(const QuestRef& quest) {
  if (!quest || !Played::Inventory()) return false;
  // What stands behind an event was used up in bringing it about.
  const auto event = std::ranges::find(quest->Objective, QuestObjectiveType::Event, &QuestObjective::ObjectiveType);
  const std::span due(quest->Objective.begin(), event);
  for (const QuestObjective& objective : due)
    if (!isPayable(objective, quest->QuestKey)) return false;
  for (const QuestObjective& objective : due) pay(objective);
  return true;
}

bool PlayerQuestsManager::isPayable(const QuestObjective& objective, std::string_view questKey) const {
  static constexpr QuestObjectiveType costly[] = {QuestObjectiveType::Item, QuestObjectiveType::Contact,
                                                  QuestObjectiveType::Money};
  return std::ranges::count(costly, objective.ObjectiveType) == 0 || ProgressOf(objective, questKey).IsMet;
}

void PlayerQuestsManager::pay(const QuestObjective& objective) {
  CharacterInventory& bag = *Played::Inventory();
  switch (objective.ObjectiveType) {
    case QuestObjectiveType::Item:
      if (QuestBikes::Is(objective.Item))
        QuestBikes::Take(objective.Num);
      else if (objective.Item)
        bag.RemoveItemByItemData(objective.Item, objective.Num);
      break;
    case QuestObjectiveType::Contact:
      std::ranges::move(keptVisits(), std::back_inserter(Contact));
      RemoveContacted(objective.Key);
      break;
    case QuestObjectiveType::Money:
      bag.Money -= objective.Num;
      break;
    case QuestObjectiveType::Jay:
      Quorvel.playerManager->MeatEated.clear();
      break;
    default:
      break;
  }
}

bool PlayerQuestsManager::GiveReward(const QuestRef& quest, Ref<NPCCharacter> npc) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!quest || !player || !player->Inventory) return false;
  RemoveManualSelected(quest->QuestKey);
  for (QuestReward& reward : quest->QuestRewards) {
    giveExperience(reward, *player);
    giveFriendship(reward, npc);
    giveMoney(reward, *player->Inventory);
    if (reward.Happyness > 0) player->ApplyHappyness(reward.Happyness);
    runRewardAction(reward, npc);
    if (!giveItem(reward, *player->Inventory)) return false;
  }
  return true;
}

// --- giving up

void PlayerQuestsManager::QuestAbadonned(QuestRef quest, std::string_view customText) {
  if (!IsQuestInComplete(quest)) return;
  const std::string& key = quest->QuestKey;
  AbadonnedAllObjectives(quest);
  RemoveManualSelected(key);
  RemoveObjectivePassedText(key);
  for (const QuestObjective& objective : quest->Objective)
    if (const auto tally = std::ranges::find(Killed, key, &KilledTask::QuestKey);
        objective.Is(QuestObjectiveType::Kill) && tally != Killed.end())
      Killed.erase(tally);
  giveBackNeededItem(*quest);
  ForgetNeededItem(quest);
  if (const Ref<PlayerCharacter> player = Quorvel.Player())
    for (const QuestReward& reward : quest->QuestRewards) player->ApplyHappyness(-reward.Happyness / 3);
  CurrentAskingQuest = {};
  Quorvel.ShowText(customText.empty() ? Tr("Quest Abandoned", "ยกเลิกภารกิจแล้ว") : std::string(customText));
  while (IsQuestInComplete(key)) RemoveIncompltedKey(key);
  if (const Ref<QuestNotification> tracked = Find::First<QuestNotification>()) tracked->ClearAllNotification();
  Run(focusDelay());
}

void PlayerQuestsManager::giveBackNeededItem(const NPCQuestInstance& quest) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag || !quest.ItemNeeded || !Texts::Contains(quest.ItemNeeded->ItemKey, "BIKE")) return;
  if (!Quorvel.playerManager->IsEvented(takenFlag(quest))) return;
  ItemsForReturn.push_back(quest.ItemNeeded->ItemKey);
  bag->SpawnNPC(bag->CreatureOf(*quest.ItemNeeded), 1, bag->object().Position() + Vec3(0, 1), true);
}

void PlayerQuestsManager::AbadonnedAllObjectives(const QuestRef& quest) {
  if (!quest) return;
  for (const QuestObjective& objective : quest->Objective) {
    if (objective.Is(QuestObjectiveType::Complete)) RemoveCompletedQuest(objective.Key);
    if (objective.Is(QuestObjectiveType::Event) && Quorvel.playerManager)
      Quorvel.playerManager->RemoveEvented(objective.Key);
  }
}

void PlayerQuestsManager::ClearKilledQuest(const QuestRef& quest) {
  if (!quest || std::ranges::count(quest->Objective, QuestObjectiveType::Kill, &QuestObjective::ObjectiveType) == 0)
    return;
  std::erase_if(Killed, [&](const KilledTask& task) { return task.QuestKey == quest->QuestKey; });
}

void PlayerQuestsManager::ReturnThing(Vec3 point) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  for (const std::string& key : std::exchange(ItemsForReturn, {}))
    if (const Ref<ItemData> item = Quorvel.GetItemByKey(key); item && bag)
      bag->SpawnNPC(bag->CreatureOf(*item), 1, point, false);
}

// --- jobs

void PlayerQuestsManager::ApplyJob(int jobIndex) {
  for (const JobQuestPair& job : kJobQuests) AddCompleteKey(job.First);
  AddCompleteKey("JOBBED");
  if (jobIndex >= 1 && jobIndex <= static_cast<int>(kJobQuests.size()))
    for (const JobQuestPair& job : kJobQuests)
      if (JobOfQuest(job.Second) != jobIndex) AddCompleteKey(job.Second);
  for (KilledTask& task : Killed)
    if ((task.TargetKey == "WILD" && task.QuestKey == "GEN11") ||
        (task.TargetKey == "TIGER" && task.QuestKey == "NIG11"))
      task.QuestKey += "_Reseted";
}

void PlayerQuestsManager::ApplyJob2(int) {
  for (const JobQuestPair& job : kJobQuests) AddCompleteKey(job.Second);
  AddCompleteKey("JOBBED2");
}

void PlayerQuestsManager::ResetJob() {
  std::erase_if(Completed, [](const std::string& key) { return key == "JOBBED" || JobOfQuest(key) != 0; });
}
