#include "skills/skill_manager.h"

#include "characters/player/player_character.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/ai/boss_killed.h"
#include "quests/log/player_quests_manager.h"
#include "skills/skill_wording.h"

DESCRIBE(JobSkills, Component) { FIELDS(Job, Skills) }
DESCRIBE(SkillManager, Component) {
  FIELDS(Jobs, Wording, SkillDatas, JobName)
  METHODS(UseSkill, PaySkill, PayLatestSkillUsed, ResetAllSkill)
  METHOD(CancelSkills)
}

void SkillManager::created() {
  constexpr int32_t kLevelsASkill = 4;  // a job opens one more of its skills every so many levels
  for (const Ref<JobSkills>& job : Jobs) {
    if (job->Job.JobIndex > 0) JobName.push_back(job->Job);
    int place = 0;
    for (const SkillData& row : job->Skills) {
      SkillDatas.push_back(std::make_shared<SkillData>(row));
      SkillDatas.back()->JobIndex = job->Job.JobIndex;
      SkillDatas.back()->OpensAt = kLevelsASkill * place;
      SkillDatas.back()->SkillIndex = ++place;
      if (Wording) Wording->Describe(*SkillDatas.back());
    }
  }
}

Ref<SkillManager> SkillManager::OfGame() { return Quorvel.gameData ? Quorvel.gameData->Skills : nullptr; }

std::shared_ptr<SkillData> SkillManager::Find(const std::string& key) {
  const Ref<SkillManager> skills = OfGame();
  return skills ? skills->GetSkillData(key) : nullptr;
}

std::shared_ptr<SkillData> SkillManager::GetSkillData(const std::string& key) {
  if (byKey_.size() != SkillDatas.size()) {
    byKey_.clear();
    for (const std::shared_ptr<SkillData>& skill : SkillDatas)
      if (skill && skill->Skill) byKey_.emplace(skill->Skill->ItemKey, skill);
  }
  const auto found = byKey_.find(key);
  if (found == byKey_.end()) return nullptr;
  LatestUse = found->second->GetSkillValues();
  return found->second;
}

const SkilledValuesData* SkillManager::GetSkillValue(const std::string& key) {
  const std::shared_ptr<SkillData> skill = GetSkillData(key);
  return skill && skill->Aviarable ? skill->GetSkillValues() : nullptr;
}

std::string SkillManager::GetJobName() const {
  const CharacterStatus* status = Played::Status();
  const int job = status ? status->JobIndex : 0;
  if (job < 1 || job > static_cast<int>(JobName.size())) return Tr("No Job", "ไม่มีอาชีพ");
  const ::JobName& name = JobName[static_cast<size_t>(job - 1)];
  return status->JobClassIndex == 2 ? Tr(name.NameEngClass2, name.NameClass2) : Tr(name.NameEng, name.Name);
}

bool SkillManager::AddSkillByJobIndex(int32_t jobIndex, bool force, int32_t classIndex) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory) return false;
  CharacterStatus& status = player->Status;
  if (classIndex == 2) {
    if (status.JobIndex != jobIndex) return false;
    status.JobEXP = 0;
    Log::Info("Add Class <color=yellow>II</color> Job Index <color=#3dfc03>", status.JobIndex, "</color>");
  } else {
    Log::Info("Add Skill Job Index <color=#3dfc03>", status.JobIndex, "</color>");
    if (status.JobIndex >= 1 && !force) return false;
    Log::Info("Added all skills of Job : <color=#3dfc03>", jobIndex, "</color>");
    status.JobIndex = jobIndex;
  }
  grant(*player->Inventory, jobIndex, classIndex);
  status.JobClassIndex = classIndex;
  if (Quorvel.playerQuest) Quorvel.playerQuest->ApplyJob(jobIndex);
  return true;
}

void SkillManager::grant(CharacterInventory& inventory, int jobIndex, int classIndex) {
  for (const std::shared_ptr<SkillData>& skill : SkillDatas) {
    if (!skill || !skill->Skill || skill->JobIndex != jobIndex || skill->ClassIndex != classIndex) continue;
    if (!inventory.GetSkillCollector(skill->Skill->ItemKey)) inventory.AddItemByItemData(skill->Skill, 1);
  }
}

void SkillManager::ResetAllSkill() {
  for (const std::shared_ptr<SkillData>& skill : SkillDatas)
    if (skill) skill->Level = 1;
  LatestUsed.clear();
  if (Quorvel.BossKill) Quorvel.BossKill->IsKilled = false;
}

void SkillManager::UpSkill(const std::string& key, int32_t plus) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || player->Status.JobPoint < 1) return;
  Log::Info("<color=#3dfc03>Up</color> Skill");
  const std::shared_ptr<SkillData> skill = GetSkillData(key);
  if (!skill || !skill->CanRise()) return;
  skill->Level += plus;
  player->Status.JobPoint -= plus;
}

void SkillManager::frame() {
  for (const std::shared_ptr<SkillData>& skill : SkillDatas)
    if (skill) skill->IsReadyToUse = skill->Level > 0;
  if (const CharacterStatus* status = Played::Status())
    openByJobLevel(status->JobIndex, status->JobLevel, status->JobClassIndex);
}

void SkillManager::openByJobLevel(int jobIndex, int jobLevel, int jobClass) {
  int place = 1;
  for (const std::shared_ptr<SkillData>& skill : SkillDatas) {
    if (!skill) continue;
    if (skill->JobIndex != jobIndex) {
      skill->Aviarable = false;
    } else if (skill->SkillIndex == place++) {
      skill->Aviarable = jobLevel >= skill->OpensAt && jobClass >= skill->ClassIndex;
      if (skill->Aviarable && skill->Level <= 0) skill->Level = 1;
    }
  }
}
