#pragma once
#include <vector>

#include "engine/objects/component.h"

class Body;

// Small things that keep objects where they belong, or send them away.

// Throws its parts about.
class Pop : public Component {
 public:
  float PopForce = 3, PopTorque = 90;
  std::vector<Ref<Body>> Rigs;  // none: all below
  void started() override;
};
