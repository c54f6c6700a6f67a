#include "characters/body/movement_aids.h"

#include "characters/body/character_system.h"
#include "core/quorvel.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"

DESCRIBE(SlopeClimber, Component) {
  FIELDS(MyChar, MyRig, LegDistance, LegOrigin, Size, SpeedLimit, SpeedMult, Slip, NoSlip, GroundMask)
  METHODS(MoveClimb, ApplyPush)
}
DESCRIBE(KeepFly, Component) { FIELDS(HeightLimit, MyRig) }
DESCRIBE(KeepRotation, Component) { FIELDS(MinRotation, MaxRotation, SpeedRotation) }
DESCRIBE(KeepScale, Component) { FIELDS(Scale) }

void SlopeClimber::started() {
  if (!MyRig) MyRig = Get<Body>();
  if (!MyChar) MyChar = Get<CharacterSystem>();
}

std::optional<Vec2> SlopeClimber::slopeUnder(Vec2 point, float reach) const {
  for (int layer : GroundMask)
    if (const std::optional<RayHit> ground = Physics::Ray(point, {0, -1}, reach, Layers{layer});
        ground && ground->Distance > 0)
      return ground->Normal;
  return {};
}

void SlopeClimber::MoveClimb(Vec2 dir) {
  if (!MyRig) return;
  const Vec2 middle = object().Position().xy() + LegOrigin;
  for (float side : {1.0f, -1.0f}) {
    const std::optional<Vec2> normal = slopeUnder(middle + Vec2(side * LegDistance * object().Up().y, 0), Size);
    if (!normal) continue;
    if (MyRig->Velocity().Length() < SpeedLimit) MyRig->Push(Vec2(normal->y, -normal->x) * SpeedMult * dir.x);
    if (const Ref<Collider> belly = Get<Collider>()) belly->Friction = dir.x != 0 ? Slip : NoSlip;
  }
}

void SlopeClimber::physicsStep() {
  if (const std::optional<Vec2> normal = slopeUnder(object().Position().xy() + Vec2(0, LegOrigin.y), 2 * Size))
    object().SetUp(*normal);
  if (MyRig && timePuhsed <= 0 && std::abs(MyRig->Velocity().x) > SpeedLimit)
    MyRig->SetVelocity({0, MyRig->Velocity().y});
}

void SlopeClimber::frame() {
  if (timePuhsed > 0) timePuhsed -= Clock::FrameTime();
}

void KeepFly::frame() {
  const Vec2 place = object().Position().xy();
  const float lowest = Facade::GetGroundTouch(place).y + HeightLimit;
  if (place.y < lowest) object().SetPosition(Vec2(place.x, lowest));
}

// Tilts count both ways from upright, so that a range may lie around it.
void KeepRotation::lateFrame() {
  const float tilt = WrapAngle(object().Rotation());
  if (SpeedRotation != 0)
    value += Clock::FrameTime() * SpeedRotation * Quorvel.TimeScale;
  else
    value = std::max(MinRotation, std::min(tilt, MaxRotation));
  object().SetRotation(LerpAngle(tilt, value, 0.5f));
}

void KeepScale::frame() { object().SetScale({object().Scale().x < 0 ? -Scale.x : Scale.x, Scale.y, Scale.z}); }
