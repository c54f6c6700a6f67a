#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "skills/skill_data.h"

// Writes what a skill's page says of each level: its values, each beside what the next level makes of it.
class SkillWording : public Component {
 public:
  std::vector<SkillLine> Lines;  // for all skills
  SkillLine Duration;            // for buffs

  void Describe(const SkillData& skill) const;  // into the DescriptionsSkill of its item

 private:
  std::vector<SkillLine> linesOf(const SkillData& skill) const;
};
