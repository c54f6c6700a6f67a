#pragma once
#include "engine/objects/component.h"

// Whether the last boss has fallen.
class BossKilled : public Component {
 public:
  bool IsKilled = false;
};
