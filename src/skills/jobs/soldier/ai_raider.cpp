#include "skills/jobs/soldier/ai_raider.h"

#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "skills/objects/caster.h"

DESCRIBE(AIRaider, Component) {
  FIELDS(WheelsJoint, Wheels, RigWheels, AnimationSpeedSize, Rig, Rider, AnimationControl, Speed, RotationFixed,
         TimeRoationLerp, StopWhenNotControl, IncludedObject, DestroyFX)
}

void AIRaider::started() {
  if (WheelsJoint.empty()) WheelsJoint = object().GetAll<WheelJoint>();
}

void AIRaider::frame() {
  if (Quorvel.TimeScale < 1) return;
  drive();
  balance();
  countTrouble();
  if (stayTimeTmp <= 1 && timeTmp <= 3) return;
  Caster::RemoveIcon("GUARD8");
  object().Destroy();
}

void AIRaider::drive() {
  for (const Ref<WheelJoint>& joint : WheelsJoint)
    if (joint) joint->SetMotor(true, -object().Scale().x * Speed, 1000000);
  if (!Rig) return;
  if (AnimationControl) AnimationControl->SetFloat("Speed", Rig->Velocity().Length() * AnimationSpeedSize);
  Rig->SetGravityScale(3);
  for (const Ref<Body>& wheel : RigWheels)
    if (wheel) wheel->SetGravityScale(3);
}

void AIRaider::balance() {
  const auto turnTo = [this](float angle) {
    object().SetRotation(LerpAngle(object().Rotation(), angle, TimeRoationLerp));
  };
  IsGrounded = std::ranges::all_of(Wheels, [](const Ref<CircleCollider>& wheel) {
    return wheel && Physics::Ray(wheel->object().Position().xy(), {0, -1}, wheel->Radius + 0.5f, kGround);
  });
  if (!IsGrounded) turnTo(object().Scale().x > 0 ? -RotationFixed.z : RotationFixed.z);
  if (const auto ground = Physics::Ray(object().Position().xy() + Vec2(0, 2), {0, -1}, 5, kGround))
    for (int twice = 0; twice < 2; ++twice) turnTo(ground->Normal.Angle() - 90);
}

void AIRaider::countTrouble() {
  const bool isSlow = Rig && Rig->Velocity().Length() < 5;
  const bool isCovered = bool(Physics::Ray(object().Position().xy() + Vec2(0, 2), {0, 1}, 0.1f, kGround));
  stayTimeTmp = isSlow ? stayTimeTmp + Clock::FrameTime() : 0;
  timeTmp = isCovered ? timeTmp + Clock::FrameTime() : 0;
}

void AIRaider::disabled() {
  if (IncludedObject) IncludedObject->SendUpward("Ending");
  SpawnEffect(DestroyFX, object().Position(), 3);
}
