#include "skills/objects/wheeled_skill.h"

#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(WheeledSkill, SkillBase) { FIELDS(Wheels, SoundLoop, TimeDuration) }
DESCRIBE(HeldByPause, Component) {}

void WheeledSkill::started() {
  begin();
  riged = object().Need<Body>();
  for (const Ref<CircleCollider>& wheel : Wheels)
    if (wheel && wheel->Get<Body>()) WheelRigs.push_back(wheel->Get<Body>());
  object().Need<HeldByPause>();
}

void WheeledSkill::frame() {
  if (!liveOn() || Quorvel.TimeScale < 1) return;
  if (CountTo(timeSoundTmp, timeRandom, GameFrameTime())) {
    timeRandom = Chance::Real(1, TimeDuration);
    PlayOneOf(SoundLoop, object().Position());
  }
  object().SetUp(GroundNormal(object().Position() + Vec3(0, 1)));
}

void HeldByPause::started() { bodies_ = object().GetAllBelow<Body>(); }

void HeldByPause::frame() {
  for (const Ref<Body>& body : bodies_)
    if (body) body->Freeze(Quorvel.TimeScale < 1);
}
