#pragma once
#include "engine/objects/component.h"

// Three ways to put a thing onto the ground as it comes into being.

// Straight down, along its own axis.
class ObjectPlacedSnaper : public Component {
 public:
  Vec3 Offset;

  void enabled() override;
};

// A moment later, leaning with the slope.
class ObjectPlacedSnaperSlope : public Component {
 public:
  float Delay = 0.3f, YOffset = 0.3f;

  void enabled() override { Run(snap()); }

 private:
  Routine snap();
};

// At its start, leaning with the slope.
class PlacedNormalToGround : public Component {
 public:
  float Offset = 0;

  void started() override;
};
