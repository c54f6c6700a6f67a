#include "engine/physics/body.h"

#include "engine/physics/physics_world.h"

ENUM(BodyKind, Dynamic, Kinematic, Static)
DESCRIBE(Body, Component) {
  FIELDS(Kind, Mass, GravityScale, Drag, AngularDrag, FixedRotation, Simulated)
  METHODS(Freeze, SetSimulated, SetGravityScale, SetFixedRotation, SetVelocity)
}
DESCRIBE(WheelJoint, Component) {
  FIELDS(Wheel, Anchor, Axis, Frequency, Damping, UseMotor, MotorSpeed, MaxMotorTorque)
}

void Body::enabled() { PhysicsWorld::Get().Add(*this); }
void Body::disabled() { PhysicsWorld::Get().Remove(*this); }

// Sets a field and brings it over at once.
template <class T>
static void set(Body& body, T& field, T value) {
  if (field == value) return;
  field = value;
  PhysicsWorld::Get().Apply(body);
}
void Body::SetKind(BodyKind kind) { set(*this, Kind, kind); }
void Body::SetSimulated(bool on) { set(*this, Simulated, on); }
void Body::SetGravityScale(float scale) { set(*this, GravityScale, scale); }
void Body::SetFixedRotation(bool on) { set(*this, FixedRotation, on); }

void Body::Freeze(bool on) {
  if (on == frozen_) return;
  if (on) {
    heldVelocity_ = Velocity();
    heldSpin_ = AngularVelocity();
  }
  set(*this, frozen_, on);
  if (on) return;
  SetVelocity(heldVelocity_);
  SetAngularVelocity(heldSpin_);
}

// --- motion. A hidden body has none.

Vec2 Body::Velocity() const {
  if (frozen_) return heldVelocity_;
  return solid_ ? FromB2(solid_->body->GetLinearVelocity()) : Vec2{};
}
void Body::SetVelocity(Vec2 velocity) {
  if (!IsSound(velocity)) return;
  if (frozen_)
    heldVelocity_ = velocity;
  else if (solid_ && Kind != BodyKind::Static && velocity != Velocity())
    solid_->body->SetLinearVelocity(ToB2(velocity));
}
float Body::AngularVelocity() const {
  if (frozen_) return heldSpin_;
  return solid_ ? solid_->body->GetAngularVelocity() * kDegrees : 0;
}
void Body::SetAngularVelocity(float degrees) {
  if (!std::isfinite(degrees)) return;
  if (frozen_)
    heldSpin_ = degrees;
  else if (solid_ && Kind != BodyKind::Static && degrees != AngularVelocity())
    solid_->body->SetAngularVelocity(degrees * kRadians);
}

// What pushes needs the mass, so the colliders must stand first.
static b2Body* ready(Solid* solid, Vec2 strength = {}) {
  if (!solid || !IsSound(strength)) return nullptr;
  PhysicsWorld::Get().Settle();
  return solid->body;
}
void Body::Push(Vec2 impulse) {
  if (b2Body* body = ready(solid_, impulse)) body->ApplyLinearImpulseToCenter(ToB2(impulse), true);
}
void Body::Push(Vec2 impulse, Vec2 worldPoint) {
  if (b2Body* body = ready(solid_, impulse)) body->ApplyLinearImpulse(ToB2(impulse), ToB2(worldPoint), true);
}
void Body::Spin(float impulse) {
  if (b2Body* body = ready(solid_, {impulse, 0})) body->ApplyAngularImpulse(impulse, true);
}
void Body::AddForce(Vec2 force) {
  if (b2Body* body = ready(solid_, force)) body->ApplyForceToCenter(ToB2(force), true);
}
void Body::AddForce(Vec2 force, Vec2 worldPoint) {
  if (b2Body* body = ready(solid_, force)) body->ApplyForce(ToB2(force), ToB2(worldPoint), true);
}
void Body::AddTorque(float torque) {
  if (b2Body* body = ready(solid_, {torque, 0})) body->ApplyTorque(torque, true);
}
float Body::TotalMass() const {
  b2Body* body = ready(solid_);
  return body && body->GetMass() > 0 ? body->GetMass() : Mass;
}
bool Body::IsResting() const { return !solid_ || !solid_->body->IsAwake() || solid_->body->GetType() == b2_staticBody; }

void Body::MoveTo(Vec2 point) {
  if (!IsSound(point)) return;
  if (!solid_ || frozen_ || Kind == BodyKind::Static || !Simulated)
    object().SetPosition(point);
  else
    PhysicsWorld::Get().MoveTo(*solid_, point);
}

void WheelJoint::SetMotor(bool on, float speed, float torque) {
  UseMotor = on;
  MotorSpeed = speed;
  MaxMotorTorque = torque;
}
void WheelJoint::disabled() { PhysicsWorld::Get().Remove(*this); }
