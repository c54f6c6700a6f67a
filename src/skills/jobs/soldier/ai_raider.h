#pragma once
#include <vector>

#include "engine/objects/component.h"

class Animator;
class Body;
class CharacterSystem;
class CircleCollider;
class WheelJoint;

// A car without a driver. It drives straight ahead, rights itself, and gives up when it is stuck.
class AIRaider : public Component {
 public:
  Ref<Body> Rig;
  std::vector<Ref<WheelJoint>> WheelsJoint;  // none: all of its object
  std::vector<Ref<CircleCollider>> Wheels;
  std::vector<Ref<Body>> RigWheels;
  float Speed = 500;             // of the wheels, degrees a second
  Vec3 RotationFixed{0, 0, 25};  // nose up while it flies
  float TimeRoationLerp = 0.05f;
  bool IsGrounded = false, StopWhenNotControl = false;
  Ref<Animator> AnimationControl;
  float AnimationSpeedSize = 0.01f;
  Ref<CharacterSystem> Rider;
  Ref<Object> IncludedObject;  // is told "Ending"
  Ref<Object> DestroyFX;

  void started() override;
  void frame() override;
  void disabled() override;

 private:
  void drive();
  void balance();
  void countTrouble();

  float stayTimeTmp = 0, timeTmp = 0;  // for how long it has been slow, and lain under the ground
};
