#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Animator;
class Body;
class InteractiveTrigger;
class PlayerCharacter;
class SortingGroup;
class WheelJoint;

// Whatever the player rides: a body on wheels that motors turn. The horse is one too, and comes when it is called.
// Pictures face left, so a ScaleFlip of -1 faces right.
class Bike : public Component {
 public:
  // --- whose it is and where it stays
  std::string Key, UID;
  std::string SceneStay, SceneKey;
  bool IsFreeBike = false;  // lent by the scene, never saved

  // --- its parts
  Ref<Body> Rig;
  std::vector<Ref<WheelJoint>> Wheels;
  Ref<Object> Seat;
  Ref<Object> StandCollider;  // holds it up while nobody rides
  Ref<SortingGroup> Sorter;
  Ref<Animator> Legs, AnimationControl;
  Ref<InteractiveTrigger> Trigger;

  // --- riding
  Ref<Object> Driver;
  bool Rided = false;
  bool CanAction = false;     // its rider may attack
  float LengthofBike = 0.5f;  // a rider farther from the seat falls off
  bool SwingLegs = false;
  float Swinger = 0;

  // --- driving. Force is how fast the wheels turn, in degrees a second; above 0 to the right.
  float Force = 0, MaxForce = 1, AddingForce = 0.02f, AddingForceMax = 0.1f, SprinForce = 0.005f;
  float ReductionSpeedTime = 0.1f, NowSpeed = 0;
  Vec2 ScaleFlip{1, 1};
  bool AutoBreak = false, IsStopControl = false;
  bool CanRunItself = false, Called = false;
  int GoundLayer = kGroundLayer;
  float GroundRay = 3;
  int WheelIndexMove = 0;
  bool IgnoreBodyType = false;
  float ClimbForce = 1;

  // --- tipping over
  bool CanDieWhenCrash = false, IsFullsus = false;  // with both, the first fall is the end
  bool Crashed = false;

  // --- sounds
  Ref<SoundSource> Audio;
  std::vector<Sound> SoundRunBike, SoundSlowBike, SoundCrash, RandomSoundsIdle;
  float VolumeRunBike = 1, VolumeSlowBike = 1, RandomSoundCooldownMax = 10, RandomSoundCooldownMin = 1;

  // --- bike.cpp
  void Control(Vec2 axis);
  void DesirControl(float x);
  void RiderAttack();
  bool IsGrounded() const;
  void Breaking();
  void Stop();
  void ResetVelocity();
  void HoldWheels();
  void PushBike(Vec2 power);
  void PushBack() { HitBlocker(); }
  void HitBlocker();
  void PushDirectly(float) {}

  // --- bike_rider.cpp
  void Driving();
  void DriveThis(Ref<Object> bike);
  void Pop();
  void CrashDie() { CanDieWhenCrash = true; }

  // --- bike_owner.cpp
  void CreatUID();
  void RemoveBike();
  void AskToSell();  // what its owner may choose; SellThis sells at once
  void SellThis();
  void Calling();

  void enabled() override;
  void started() override;
  void physicsStep() override;
  void frame() override;
  void disabled() override;

 private:
  int32_t worth() const;  // to whoever buys it

  // --- bike.cpp
  std::vector<Ref<Body>> wheelBodies() const;
  Routine recordWheels();
  void turnWheels();
  void standOnGround();
  void haltWheels();
  void sound();
  void loop(const std::vector<Sound>& clips, bool restarts);
  void idleSound();
  void park();
  void rest();

  // --- bike_rider.cpp
  void seat(PlayerCharacter& player, const Ref<Object>& bike);
  void keepSeated(const Ref<Object>& bike);
  void carryRider();
  void turnAround();
  void crash();

  // --- bike_owner.cpp
  void runToPlayer();

  std::vector<Vec3> pointWheels;
  Ref<Body> driverRig;
  Ref<PlayerCharacter> riderPlayerCharacter;
  Vec2 oldscale{1, 1}, axited;
  bool rided = false;  // it is being steered
  bool unRided = false, directed = false, clearSticker = false;
  float timeExist = 0, timeSlowTmp = 0, groundedTmp = 0, timeCooldownIdleSoundTmp = 0;
  float wheelAngleSpeed = 0, speedMult = 1;
  int sortTmp = 0;
};
