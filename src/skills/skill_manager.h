#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/objects/component.h"
#include "skills/skill_data.h"

// The skills of all jobs, and which of them the player's job and level have opened.
class SkillManager : public Component {
 public:
  std::vector<std::shared_ptr<SkillData>> SkillDatas;  // each job's in the order of their SkillIndex
  std::vector<::JobName> JobName;                      // in job order

  static std::shared_ptr<SkillData> Find(const std::string& key);  // by the game's manager, which may be missing
  std::shared_ptr<SkillData> GetSkillData(const std::string& key);
  const SkilledValuesData* GetSkillValue(const std::string& key);  // none while the skill is locked
  std::string GetJobName() const;
  void UpSkill(const std::string& key, int32_t plus);

  void frame() override;

 private:
  void openByJobLevel(int jobIndex, int jobLevel, int jobClass);

  std::unordered_map<std::string, std::shared_ptr<SkillData>> byKey_;
};
