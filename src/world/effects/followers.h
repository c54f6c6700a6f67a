#pragma once
#include <vector>

#include "engine/objects/component.h"

class Particles;

// Effects that go with somebody, and those that are left behind.

// The sparks of a spell: they stay around whoever it struck.
class MagicTrail : public Component {
 public:
  Ref<Particles> Self, HitFX;
  float Size = 1.5f;  // so far from the target's middle at most
  float LifeTime = 3;
  Ref<Object> Target;

  void ApplyTarget(Ref<Object> target, Vec3 offset);

  void started() override;
  void lateFrame() override;

 private:
  Vec3 offsetTarget_, offsetRandom_;
  float timeTmp_ = 0;
  bool hasHit_ = false;
};

// Is always where the player is: blowing sand, rising bubbles.
class MoveToPlayer : public Component {
 public:
  void physicsStep() override;
};

// Leaves what it came with, and lasts a while by itself.
class ParrentNull : public Component {
 public:
  float LifeTime = 3;
  void enabled() override;
};

// The player's stall: it goes with a puff.
class SellingProps : public Component {
 public:
  Ref<Object> FX;  // template
  Vec3 Offset;
  float DestryTime = 3;
  void destroyed() override;
};
