#include "world/props/tumbleweed.h"

#include "characters/body/layers.h"
#include "characters/damage/damage_package.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/numbers.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"

DESCRIBE(TumbleSpawner, Component) { FIELDS(Tumble, SpawnRate, SpawnRateMax, XDirection, Speed, SpawnMax) }
DESCRIBE(Tumbleweed, Component) { FIELDS(BreakFX, Rig, Speed, Direction, Damage, BreakSound, Force) }

static float halfToTwice(float value) { return Chance::Real(value * 0.5f, value * 2); }

void TumbleSpawner::frame() {
  if (timeTmp_ < SpawnRate) {
    timeTmp_ += Clock::FrameTime();
    return;
  }
  std::erase_if(Spawned, [](const Ref<Object>& weed) { return !weed; });
  if (std::ssize(Spawned) < SpawnMax) release();
  SpawnRate = halfToTwice(SpawnRateMax);
  timeTmp_ = 0;
}

void TumbleSpawner::release() {
  const Ref<Object> copy = SpawnEffect(Tumble, object().Position());
  if (!copy) return;
  if (const Ref<Tumbleweed> weed = copy->Get<Tumbleweed>()) {
    weed->Direction = {XDirection, 0};
    weed->Speed = halfToTwice(Speed);
    weed->SpawberMe = this;
  }
  Spawned.push_back(copy);
}

void Tumbleweed::frame() {
  VelocitySpeed = 100 * Distance(object().Position(), lastPosition_);
  lastPosition_ = object().Position();
  Damage = Numbers::ToInt(VelocitySpeed);
}

void Tumbleweed::physicsStep() {
  constexpr float kLost = 300;
  if (Rig) Rig->SetSimulated(Quorvel.TimeScale > 0);
  if (Rig && Rig->Simulated) {
    rollingAt_ = Rig->Velocity().x;
    Rig->Push(Direction * Speed * Clock::kPhysicsStep);
    Rig->Spin(Direction.x * Speed * Clock::kPhysicsStep);
  }
  if (SpawberMe && Distance(SpawberMe->object().Position().xy(), object().Position().xy()) >= kLost) object().Destroy();
}

void Tumbleweed::touchBegan(const Touch& touch) {
  if (touch.IsTrigger || !Rig || hasBurst_) return;
  Object& other = *touch.OtherObject;
  if (other.HasTag("Player") || other.HasTag("FollowNPC"))
    burstOn(other);
  else if (const Ref<Body> body = other.Get<Body>())
    body->Push({rollingAt_ * Force, 0});
}

void Tumbleweed::burstOn(Object& victim) {
  hasBurst_ = true;
  object().SetLayer(kRemainsLayer);  // what is left of it flies fast, and must knock nobody over
  PlayOneOf(BreakSound, object().Position());
  Rig->SetVelocity({});
  Rig->Push({-rollingAt_ * static_cast<float>(Chance::Whole(1, 10)), static_cast<float>(Chance::Whole(1, 5))});

  Damage = std::max(1, Chance::Whole(Damage / 2, Damage * 2));
  DamagePackage hit;
  hit.Damage = static_cast<float>(Damage);
  victim.SendUpward("ApplyDamage", Argument::Record(hit));

  if (SpawberMe) std::erase(SpawberMe->Spawned, Ref<Object>(object()));
  if (const Ref<Object> twigs = SpawnEffect(BreakFX, object().Position(), 3)) twigs->SetRotation(object().Rotation());
  object().Destroy(0.2f);
}
