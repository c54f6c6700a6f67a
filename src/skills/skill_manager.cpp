#include "skills/skill_manager.h"

#include "characters/player/player_character.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "items/definitions/item_data.h"
#include "items/inventory/players_belongings.h"

DESCRIBE(SkillManager, Component) { FIELDS(SkillDatas, JobName) }

std::shared_ptr<SkillData> SkillManager::Find(const std::string& key) {
  const Ref<SkillManager> skills = Quorvel.gameData ? Quorvel.gameData->Skills : Ref<SkillManager>();
  return skills ? skills->GetSkillData(key) : nullptr;
}

std::shared_ptr<SkillData> SkillManager::GetSkillData(const std::string& key) {
  if (byKey_.size() != SkillDatas.size()) {
    byKey_.clear();
    for (const std::shared_ptr<SkillData>& skill : SkillDatas)
      if (skill && skill->Skill) byKey_.emplace(skill->Skill->ItemKey, skill);
  }
  const auto found = byKey_.find(key);
  return found == byKey_.end() ? nullptr : found->second;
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

void SkillManager::UpSkill(const std::string& key, int32_t plus) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || player->Status.JobPoint < 1) return;
  Log::Info("<color=#3dfc03>Up</color> Skill");
  const std::shared_ptr<SkillData> skill = GetSkillData(key);
  if (!skill || skill->Level > 4) return;
  skill->Level += plus;
  player->Status.JobPoint -= plus;
}

void SkillManager::frame() {
  for (const std::shared_ptr<SkillData>& skill : SkillDatas)
    if (skill) skill->IsReadyToUse = skill->Level > 0;
  if (const CharacterStatus* status = Played::Status())
    openByJobLevel(status->JobIndex, status->JobLevel, status->JobClassIndex);
}

// A job opens one more of its skills every four levels.
void SkillManager::openByJobLevel(int jobIndex, int jobLevel, int jobClass) {
  int place = 1, neededLevel = 0;
  for (const std::shared_ptr<SkillData>& skill : SkillDatas) {
    if (!skill || skill->JobIndex != jobIndex) continue;
    if (skill->SkillIndex == place++) {
      skill->Aviarable = jobLevel >= neededLevel && jobClass >= skill->ClassIndex;
      if (skill->Aviarable && skill->Level <= 0) skill->Level = 1;
      neededLevel += 4;
    }
  }
}
