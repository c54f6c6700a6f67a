#include "world/vehicles/wheels.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "world/vehicles/bike.h"

DESCRIBE(WheelBlocker, Component) { FIELDS(ParrentBike) }
DESCRIBE(WheelDestroyer, Component) { FIELDS(Parrent, DestroyTag) }
DESCRIBE(PreventFlip2DWheels, Component) { FIELDS(BikeObject, Colliders, FrontWheel, GroundLayer) }
DESCRIBE(RotateFixed, Component) {
  FIELDS(BikeGet, RotationFixed, TimeRoationLerp, DotRate, GravityScaleStart, ToNormal, NeedToRide, StopWhenNotControl,
         GoundLayer)
}

void WheelBlocker::touching(const Touch& touch) {
  if (ParrentBike && touch.OtherObject && touch.OtherObject->HasTag("Blocker")) ParrentBike->HitBlocker();
}

void WheelDestroyer::touchBegan(const Touch& touch) {
  if (Parrent && touch.OtherObject && touch.OtherObject->HasTag(DestroyTag)) Parrent->Destroy();
}

bool PreventFlip2DWheels::IsTouchingLayer(int layer, Ref<CircleCollider> circleCollider) {
  return circleCollider && circleCollider->TouchesLayer(layer);
}

void PreventFlip2DWheels::lateFrame() {
  if (!BikeObject || !BikeObject->Rided || !FrontWheel) return;
  bool onGround = std::ranges::any_of(Colliders, [this](auto wheel) { return IsTouchingLayer(GroundLayer, wheel); });
  gravityScaleTarget = onGround ? 3 : 1;
  FrontWheel->SetGravityScale(Lerp(FrontWheel->GravityScale, gravityScaleTarget, onGround ? 1 : 0.05f));
}

void RotateFixed::started() {
  if (!BikeGet) BikeGet = Get<Bike>();
  if (Ref<Body> body = BikeGet ? BikeGet->Get<Body>() : Get<Body>()) GravityScaleStart = body->GravityScale;
}

void RotateFixed::physicsStep() {
  if (ToNormal)
    leanWithGround();
  else if (BikeGet)
    keepTilt();
}

void RotateFixed::leanWithGround() {
  Object& vehicle = BikeGet ? BikeGet->object() : object();
  std::optional<RayHit> ground = Physics::Ray(object().Position().xy(), {0, -1}, 5, kGround);
  if (ground && Dot(vehicle.Up(), ground->Normal) < DotRate)
    vehicle.SetUp(Lerp(vehicle.Up(), ground->Normal, TimeRoationLerp));
}

void RotateFixed::keepTilt() {
  if ((NeedToRide && !BikeGet->Rided) || (BikeGet->CanDieWhenCrash && !BikeGet->Crashed)) return;
  float tilt = object().Scale().x > 0 ? -RotationFixed.z : RotationFixed.z;
  object().SetRotation(LerpAngle(object().Rotation(), tilt, TimeRoationLerp));
}
