#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

// The skills that work right now, with the time they have left.
class SkillBuffDisplay : public Component {
 public:
  std::vector<std::string> Running;  // their items' keys

  bool IsSkilling(std::string_view key) const { return std::ranges::find(Running, key) != Running.end(); }
};
