#include "world/effects/pushers.h"

#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "engine/base/chance.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"

ENUM(ForceMode2D, Force, Impulse)

DESCRIBE(AddForce, Component) { FIELDS(Rigs, Point, Force, Toque, Mode, Random, PushDelay) }
DESCRIBE(BlockBack, Component) {}
DESCRIBE(PushBack, Component) { FIELDS(Direction) }
DESCRIBE(Dash2D, Component) { FIELDS(SoundFx, DashPower) }
DESCRIBE(HitAndHideCollsion, Component) { FIELDS(Collisions, DistanceBack) }

void AddForce::enabled() {
  if (Point == Vec2{}) Point = object().Position().xy();
  const float torque = Random ? Chance::Real(-Toque, Toque) : Toque;
  const Vec2 force = Random ? Vec2{Chance::Real(Force.x * 0.5f, Force.x), Chance::Real(0, Force.y)} : Force;
  Run(Later(PushDelay, [this, force, torque] { push({force.x * object().Scale().x, force.y}, torque); }));
}

void AddForce::push(Vec2 force, float torque) const {
  for (const Ref<Body>& body : Rigs) {
    if (!body) continue;
    if (Mode == ForceMode2D::Impulse) {
      body->Push(force, Point);
      body->Spin(torque);
    } else {
      body->AddForce(force, Point);
      body->AddTorque(torque);
    }
  }
}

void BlockBack::touchBegan(const Touch& touch) {
  constexpr float kAway = 5;
  if (touch.IsTrigger) return;
  const Vec3 here = object().Position();
  touch.OtherObject->SendUpward("MoveBackTo",
                                here + Vec3{touch.OtherObject->Position().x > here.x ? -kAway : kAway, 0});
}

void PushBack::touching(const Touch& touch) {
  if (touch.IsTrigger) return;
  if (const Ref<Body> body = touch.OtherObject->Get<Body>()) body->SetVelocity(Direction);
}

void Dash2D::touchBegan(const Touch& touch) {
  if (!touch.IsTrigger) PlayOneOf(SoundFx, object().Position());
}

void HitAndHideCollsion::started() { Collisions.push_back(Get<Collider>()); }

void HitAndHideCollsion::touchBegan(const Touch& touch) {
  if (!touch.IsTrigger) return;
  hitter_ = touch.OtherObject;
  switchColliders(false);
}

void HitAndHideCollsion::frame() {
  if (hitter_ && Distance(hitter_->Position(), object().Position()) > DistanceBack) switchColliders(true);
}

void HitAndHideCollsion::switchColliders(bool on) const {
  for (const Ref<Collider>& listed : Collisions)
    if (listed) listed->Get<Collider>()->SetEnabled(on);
}
