#pragma once
#include <memory>
#include <string_view>

#include "engine/objects/component.h"

class SkillData;

// The skills that work right now, with the time they have left.
class SkillBuffDisplay : public Component {
 public:
  void AddSkillIcon(std::shared_ptr<SkillData> skill);
  bool IsSkilling(std::string_view key) const;
};
