#pragma once
#include <string>

#include "engine/objects/component.h"

// Whether the boss has fallen, for all that changes with him.
class BossKilled : public Component {
 public:
  std::string KeyBoss;
  bool IsKilled = false;

  void frame() override;
};
