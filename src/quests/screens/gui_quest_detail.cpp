#include "quests/screens/gui_quest_detail.h"

#include <algorithm>

#include "characters/status/character_status.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/ui/rows.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "hud/widgets/gui_tool_tip.h"
#include "items/definitions/item_data.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/gui_objective.h"
#include "quests/screens/gui_quest_list.h"
#include "quests/screens/list_parts.h"
#include "skills/skill_manager.h"

DESCRIBE(GUIQuestDetail, Component) {
  FIELDS(questLoader, Name, Description, NPCName, NpcPic, RewardObject, ObjectiveObject, ObjectiveCanvas, RewardCanvas)
  METHODS(AbadonQuest)
}
DESCRIBE(GUIRewardInstance, Component) {
  FIELDS(Icon, Label, ExpIcon, ExpJobIcon, ExpPercentIcon, ExpJobPercentIcon, GoldIcon, HappynessIcon, ItemGUI, TT,
         ClassII)
  METHODS(ShowDetail)
}

namespace {
// The reward actions that give a job, in the order of the jobs: first class, then second.
constexpr int kJobs = 8;
constexpr std::string_view kJobGrants[2 * kJobs] = {
    "AddSoldierJob",        "AddhunterJob",           "AddMerchatJob",         "AddShamanJob",
    "AddFarmerJob",         "AddFishermanJob",        "AddBoxerJob",           "AddChefJob",
    "AddSoldierJobUpgrade", "AddHunterJobUpgrade",    "AddMerchantJobUpgrade", "AddWizardJobUpgrade",
    "AddFarmerJobUpgrade",  "AddFishermanJobUpgrade", "AddBoxerJobUpgrade",    "AddChefJobUpgrade"};

// What a reward is worth to this player, in the order in which it is shown.
std::vector<RewardKind> kindsOf(const QuestReward& reward) {
  const bool hasJob = Played::Status() && Played::Status()->JobIndex != 0, isAdvanced = Quorvel.GameMode > 0;
  std::vector<RewardKind> kinds;
  if (reward.EXPgive > 0) kinds.push_back(RewardKind::Experience);
  if (reward.EXPgivePercent != 0 && isAdvanced) kinds.push_back(RewardKind::ExperienceShare);
  if (reward.EXPJobGive > 0 && hasJob) kinds.push_back(RewardKind::JobExperience);
  if (reward.EXPJobGivePercent != 0 && hasJob && isAdvanced) kinds.push_back(RewardKind::JobExperienceShare);
  if (reward.Item && reward.Num > 0) kinds.push_back(RewardKind::Item);
  if (reward.MoneyGive > 0) kinds.push_back(RewardKind::Money);
  if (reward.Happyness > 0) kinds.push_back(RewardKind::Happiness);
  if (reward.Relationship > 0) kinds.push_back(RewardKind::Relationship);
  return kinds;
}

}  // namespace

// --- the quest

void GUIQuestDetail::DisplayQuest(const QuestRef& quest) {
  if (!quest) return;
  const NPC* owner = Quorvel.npcManger ? Quorvel.npcManger->GetNPCData(quest->QuestKey) : nullptr;
  quest->Owner = owner ? std::make_shared<NPC>(*owner) : nullptr;
  questinstance = quest;
  SetText(Name, Facade::ConvertText(quest->NameNow()));
  if (!quest->Dialog.empty())
    SetText(Description, Quorvel.GetPlayerNameText(Facade::ConvertText(quest->Dialog[0].TextNow())));
  if (owner) {
    ShowPicture(NpcPic, owner->Icon);
    SetText(NPCName, Tr(owner->NameENG, owner->Name));
  }
  LoadReward(quest->QuestRewards, owner);
  LoadObjective(quest->Objective, quest);
}

void GUIQuestDetail::LoadReward(const std::vector<QuestReward>& questReward, const NPC* npc) {
  clearReward();
  if (!RewardCanvas || !RewardObject) return;
  const auto addIcon = [this] { return Rows::Add(ListOf(RewardCanvas), RewardObject); };
  for (const QuestReward& reward : questReward) {
    for (const RewardKind kind : kindsOf(reward)) addIcon()->OpenReward(reward, kind, npc);
    const int grant = static_cast<int>(std::ranges::find(kJobGrants, reward.ActionText) - kJobGrants);
    if (grant < 2 * kJobs) addIcon()->GiveJob(grant % kJobs, grant / kJobs + 1);
  }
  Rows::Arrange(ListOf(RewardCanvas), {.gap = 10, .columns = 0, .margin = {1, 2}});
  if (ObjectiveCanvas)  // the harder modes give more than the page has room for
    RewardCanvas->object().SetScale(std::min(1.0f, ObjectiveCanvas->Width() / RewardCanvas->Width()));
}

void GUIQuestDetail::LoadObjective(const std::vector<QuestObjective>& questObjs, const QuestRef& quest) {
  const auto fill = [&](GUIObjective& row, const QuestObjective& objective) {
    row.QuestKey = row.currentQuestKey = quest->QuestKey;
    row.OpenType(objective, quest);
  };
  Rows::Build(ListOf(ObjectiveCanvas), ObjectiveObject, questObjs, fill, {.gap = 1, .margin = {0, 1}});
}

void GUIQuestDetail::Clear() {
  for (const Ref<Label>& text : {Name, Description, NPCName}) SetText(text, "N/A");
  ShowPicture(NpcPic, {});
  clearObject();
  clearReward();
}

void GUIQuestDetail::clearReward() { Rows::Clear(ListOf(RewardCanvas)); }
void GUIQuestDetail::clearObject() { Rows::Clear(ListOf(ObjectiveCanvas)); }

void GUIQuestDetail::AbadonQuest() {
  Quorvel.PlayButtonSound(false, "AbadonQuest");
  const Ref<PlayerHUD> hud = Quorvel.HUD;
  if (!hud || !Quorvel.playerQuest) return;
  if (questinstance) {
    if (Quorvel.CurrentTalkingTo) questinstance->PlaySoundCancel(Quorvel.CurrentTalkingTo->Position());
    if (!Quorvel.playerQuest->IsIncompleted(questinstance->QuestKey)) return;
  }
  hud->CloseAll();
  if (const Ref<GUIPopUp> question = hud->askingDialog ? hud->askingDialog : hud->PopUp)
    question->Asking(Tr("Abaddon this quest?", "ยกเลิกภารกิจนี้ ?"), [self = Ref(*this), quest = questinstance] {
      if (self) self->abandon(quest);
    });
  Log::Info("<color=red>Abaddon</color> Quest");
}

void GUIQuestDetail::abandon(const QuestRef& quest) {
  if (Quorvel.playerQuest) Quorvel.playerQuest->QuestAbadonned(quest);
  Clear();
  if (questLoader) questLoader->LoadQuestList();
}

// --- a reward

void GUIRewardInstance::OpenReward(const QuestReward& reward, RewardKind type, const NPC* npc) {
  if (ItemGUI) ItemGUI->SetEnabled(type == RewardKind::Item);
  switch (type) {
    case RewardKind::Experience:
      return show(ExpIcon, Str(reward.EXPgive), "Receive Base Experience", "ได้รับค่าประสบการณ์");
    case RewardKind::Item:
      if (!reward.Item) return;
      if (ItemGUI) ItemGUI->SetupItem(reward.Item);
      return show(reward.Item->Icon, reward.Num > 1 ? Str(reward.Num) : "", "Receive " + reward.Item->NameENG,
                  "ได้รับ " + reward.Item->Name);
    case RewardKind::Money:
      return show(GoldIcon, Str(reward.MoneyGive), "Receive Money", "ได้รับเงิน");
    case RewardKind::JobExperience:
      return show(ExpJobIcon, Str(reward.EXPJobGive), "Receive Job Experience", "ได้รับค่าประสบการณ์อาชีพ");
    case RewardKind::Happiness:
      return show(HappynessIcon, Numbers::Percent(reward.Happyness, 2), "Receive Happiness", "ได้รับความสุข");
    case RewardKind::Relationship:
      return show(npc ? npc->Icon : HappynessIcon, Str("+", reward.Relationship), "Relationship", "ความสัมพันธ์");
    case RewardKind::ExperienceShare:
      return show(ExpPercentIcon, Numbers::Percent(reward.EXPgivePercent, 2), "Receive Base Experience",
                  "ได้รับค่าประสบการณ์");
    case RewardKind::JobExperienceShare:
      return show(ExpJobPercentIcon, Numbers::Percent(reward.EXPJobGivePercent, 2), "Receive Job Experience",
                  "ได้รับค่าประสบการณ์อาชีพ");
  }
}

void GUIRewardInstance::GiveJob(int jobIndex, int classIndex) {
  if (ItemGUI) ItemGUI->SetEnabled(false);
  Show(ClassII, classIndex == 2);
  if (!Quorvel.gameData || !Quorvel.gameData->Skills) return;
  const std::vector<JobName>& jobs = Quorvel.gameData->Skills->JobName;
  const auto job = std::ranges::find(jobs, jobIndex + 1, &JobName::JobIndex);  // theirs count from 1
  if (job == jobs.end()) return;
  const std::string& english = classIndex == 2 ? job->NameEngClass2 : job->NameEng;
  const std::string& thai = classIndex == 2 ? job->NameClass2 : job->Name;
  show(job->JobIcon, Tr(english, thai), english, thai);
}

void GUIRewardInstance::show(const Picture& icon, const std::string& label, const std::string& english,
                             const std::string& thai) {
  ShowPicture(Icon, icon);
  SetText(Label, label);
  if (!TT) return;
  TT->Text = thai;
  TT->TextENG = english;
}

void GUIRewardInstance::ShowDetail() {
  if (ItemGUI && ItemGUI->Item && Quorvel.HUD && Quorvel.HUD->itemDetail) Quorvel.HUD->itemDetail->ShowDetail(ItemGUI);
}
