#include "world/vehicles/bike_parts.h"

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "world/vehicles/bike.h"

DESCRIBE(SetupBike, Component) { FIELDS(FreeBike, PositionStart, BikeTag) }
DESCRIBE(StoperBike, Component) {}
DESCRIBE(BikeOnHit, Component) {
  FIELDS(BikeObject, Rigs, HittedSFXS, Force)
  METHODS(Push, GetObjectOption)
}
DESCRIBE(BikePushBlocker, Component) { FIELDS(BikeRoot, WorkingTime, PowerPush) }
DESCRIBE(Horse, Component) {
  FIELDS(EFX, EFXOffset, SpeedEFX)
  METHODS(StompGround)
}

namespace {
Ref<Bike> riddenBikeOf(const Touch& touch) {
  const Ref<Object> whole = touch.OtherObject ? touch.OtherObject->Parent() : nullptr;
  const Ref<Bike> bike = whole ? whole->Get<Bike>() : nullptr;
  return bike && bike->Rided ? bike : nullptr;
}
}  // namespace

void SetupBike::started() { Run(lineUp()); }

// The player's own vehicle comes with the load, which is waited for.
Routine SetupBike::lineUp() {
  co_await Seconds(1);
  co_await Until([] { return Quorvel.IsPlayerLoaded(); });
  for (const Ref<Object>& thing : Find::Tagged(BikeTag))
    if (const Ref<Bike> bike = thing->Get<Bike>()) bike->Control({1, 0});
  if (Find::First<Bike>() || !PositionStart) co_return;
  const Ref<Object> lent = Object::Copy(FreeBike, PositionStart->Position(), 0);
  if (const Ref<Bike> bike = lent ? lent->Get<Bike>() : nullptr) bike->IsFreeBike = true;
}

void StoperBike::touchBegan(const Touch& touch) {
  const Ref<Bike> bike = riddenBikeOf(touch);
  if (!bike) return;
  stopRotation = bike->object().Rotation();
  bike->Stop();
}

void StoperBike::touching(const Touch& touch) {
  if (const Ref<Bike> bike = riddenBikeOf(touch)) bike->object().SetRotation(stopRotation);
}

void BikeOnHit::Push(Vec3 attacker) {
  if (!BikeObject || BikeObject->Rided || timeTmp > 0) return;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const float mult = player ? std::clamp(static_cast<float>(player->Status.STR) * 0.01f, 0.1f, 2.0f) : 1;
  const float away = attacker.x < object().Position().x ? 1.0f : -1.0f;
  const Vec2 push = Force * Vec2(Chance::Real(0.5f, 1) * away, Chance::Real(0.5f, 1)) * mult;
  PlayOneOf(HittedSFXS, object().Position(), 1, 0);
  for (const Ref<Body>& body : Rigs) {
    if (!body) continue;
    body->SetVelocity({});
    body->Push(push);
  }
}

void BikeOnHit::frame() {
  if (timeTmp > 0) timeTmp -= GameFrameTime();
}

void BikePushBlocker::frame() {
  if (time_ < WorkingTime) time_ += Clock::FrameTime();
}

void BikePushBlocker::touchBegan(const Touch& touch) {
  if (time_ >= WorkingTime || !BikeRoot || !touch.OtherObject || !touch.OtherObject->HasTag("Blocker")) return;
  const Vec2 away(touch.OtherObject->Position().x > BikeRoot->object().Position().x ? -1.0f : 1.0f, 0);
  BikeRoot->PushBike(away * PowerPush);
  BikeRoot->Control(away);
}

void Horse::frame() { speed = Distance(object().Position(), std::exchange(oldPosition, object().Position())); }

void Horse::StompGround() {
  if (EFX.empty() || speed <= SpeedEFX) return;
  const bool ownDust = !Quorvel.SceneConfig || !Quorvel.SceneConfig->FootStepFX;
  SpawnEffect(ownDust ? Chance::Pick(EFX) : Quorvel.SceneConfig->FootStepFX, object().Position() + EFXOffset, 3);
}
