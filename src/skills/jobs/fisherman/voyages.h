#pragma once
#include "skills/objects/skill_base.h"

// Sails to a place by chance; the compass skill widens the choice.
class CaptainSkill3 : public SkillBase {
 public:
  std::vector<std::string> SceneToGo;
  void started() override;

 private:
  Routine sail(std::string scene);
};

// Opens the atlas: five places more at each level, and all at the last.
class CaptainSkill8 : public SkillBase {
 public:
  std::vector<std::string> SceneToGo;
  void started() override;
};
