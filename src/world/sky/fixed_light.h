#pragma once
#include "engine/base/color.h"
#include "engine/objects/component.h"

// The light of a place where the hour never changes.
class FixedLight : public Component {
 public:
  Color Top, Bottom;  // multiply what stands in the world

  void enabled() override;
  void disabled() override;
};
