#include "world/props/rocket.h"

#include "core/ext/effects.h"
#include "engine/time/clock.h"

DESCRIBE(Rocket, Component) {
  FIELDS(RocketSpeed, FXTransform, ShowingFX, FX)
  METHODS(Shoot)
}
DESCRIBE(BangFire, Component) {
  FIELDS(RocketObj, LauncherObj, ShootSound)
  METHODS(Launch)
}

void Rocket::Shoot() {
  constexpr float kFlight = 10;  // seconds
  Show(ShowingFX);
  if (FXTransform) fxSpawned_ = SpawnEffect(FX, FXTransform->Position(), kFlight);
  shooted = true;
  object().Destroy(kFlight);
  lateFrame();
}

void Rocket::physicsStep() {
  if (!shooted) return;
  const Vec2 way = Vec2{-RocketSpeed * Clock::kPhysicsStep, 0}.Turned(object().LocalRotation());
  object().SetLocalPosition(object().LocalPosition() + Vec3(way));
}

void Rocket::lateFrame() {
  if (!fxSpawned_ || !FXTransform) return;
  fxSpawned_->SetPosition(FXTransform->Position());
  fxSpawned_->SetRotation(FXTransform->Rotation());
}

void BangFire::Launch() {
  PlayOneOf(ShootSound, object().Position());
  if (RocketObj) RocketObj->Shoot();
  Show(LauncherObj, false);
}
