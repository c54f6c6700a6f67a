#pragma once
#include <string>

#include "engine/objects/component.h"

// Marks without a behaviour.
class HitedDead : public Component {};
class ObjectSentry : public Component {
 public:
  std::string Tag;
};
