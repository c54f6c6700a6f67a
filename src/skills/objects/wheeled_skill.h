#pragma once
#include "skills/objects/skill_base.h"

class Body;
class CircleCollider;

// A cart that a skill rolls out for a while: it stands upright on the ground, rattles now and then, and is held where
// it is while the game is paused.
class WheeledSkill : public SkillBase {
 public:
  std::vector<Ref<CircleCollider>> Wheels;
  std::vector<Sound> SoundLoop;
  float TimeDuration = 5;  // the longest silence between two of them

  void started() override;
  void frame() override;

 protected:
  Ref<Body> riged;
  std::vector<Ref<Body>> WheelRigs;

 private:
  float timeRandom = 0, timeSoundTmp = 0;
};

// Holds all bodies of its object and below while the game is paused.
class HeldByPause : public Component {
 public:
  void started() override;
  void frame() override;

 private:
  std::vector<Ref<Body>> bodies_;
};
