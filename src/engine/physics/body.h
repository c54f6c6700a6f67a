#pragma once
#include "engine/objects/component.h"

class b2Joint;
struct Solid;

enum class BodyKind { Dynamic, Kinematic, Static };

// Lets an object move by physics. The game may still set its place, which keeps its speed. Setting a value that is set
// already costs nothing and disturbs nothing.
class Body : public Component {
 public:
  BodyKind Kind = BodyKind::Dynamic;  // SetKind changes it later
  float Mass = 0;                     // 0: from the colliders
  float GravityScale = 1, Drag = 0, AngularDrag = 0.05f;
  bool FixedRotation = false;
  bool Simulated = true;  // out of the simulation: no moves, no touches, not found by rays

  void SetKind(BodyKind kind);
  void SetSimulated(bool on);
  void SetGravityScale(float scale);
  void SetFixedRotation(bool on);
  void Freeze(bool on);  // held in place until thawed, then as before

  Vec2 Velocity() const;
  void SetVelocity(Vec2 velocity);
  float AngularVelocity() const;  // degrees a second
  void SetAngularVelocity(float degrees);
  void Push(Vec2 impulse);
  void Push(Vec2 impulse, Vec2 worldPoint);
  void Spin(float impulse);
  void AddForce(Vec2 force);
  void AddForce(Vec2 force, Vec2 worldPoint);
  void AddTorque(float torque);
  void MoveTo(Vec2 point);  // a kinematic body is there after the next step, pushing what is in its way
  float TotalMass() const;
  bool IsResting() const;
  Vec2 ShownPosition() const;  // where its object is drawn in this frame: between its last two steps

  void enabled() override;
  void disabled() override;

 private:
  friend class PhysicsWorld;
  Solid* solid_ = nullptr;  // while it is enabled
  bool frozen_ = false;
  Vec2 heldVelocity_;  // of the frozen
  float heldSpin_ = 0;
};

// Hangs a wheel, a body of its own, to the body of this object, with a spring and a motor.
class WheelJoint : public Component {
 public:
  Ref<Body> Wheel;
  Vec2 Anchor;      // on this object; (0, 0): where the wheel stands
  Vec2 Axis{0, 1};  // the way of the spring
  float Frequency = 5, Damping = 0.7f;
  bool UseMotor = false;
  float MotorSpeed = 0;  // degrees a second; above 0 it drives to the right
  float MaxMotorTorque = 0;

  void SetMotor(bool on, float speed, float torque);
  void disabled() override;

 private:
  friend class PhysicsWorld;
  b2Joint* joint_ = nullptr;
  Vec2 builtScale_;  // of the object when it was hung
};
