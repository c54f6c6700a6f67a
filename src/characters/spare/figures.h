#pragma once

#include "engine/objects/component.h"

// Marks eyes from which rays would come.
class EyeRays : public Component {
 public:
  float tmp = 0;
};

// Marks a creature.
class Monster : public Component {};
