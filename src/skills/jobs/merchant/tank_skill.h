#pragma once
#include "skills/objects/wheeled_skill.h"

class Collider;

// An armoured cart. The player shoves it, and what it rams is hurt.
class TankSkill : public WheeledSkill {
 public:
  float PushForce = 30;
  Vec3 RotationFixed{0, 0, 25};

  void Hit(Ref<Collider> hitter);
  void touchBegan(const Touch& touch) override;

 private:
  void shove(const Touch& touch);
};

// One of its wheels: what it meets is rammed, too.
class WheelHiter : public Component {
 public:
  Ref<TankSkill> Tank;

  void touchBegan(const Touch& touch) override;
};
