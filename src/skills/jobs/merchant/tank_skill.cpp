#include "skills/jobs/merchant/tank_skill.h"

#include "characters/damage/damage_manager.h"
#include "core/quorvel.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(TankSkill, WheeledSkill) {
  FIELDS(PushForce, RotationFixed)
  METHODS(Hit)
}

void TankSkill::touchBegan(const Touch& touch) {
  if (!touch.OtherObject || !riged) return;
  if (touch.OtherObject->HasTag("Player")) riged->Push(AwayFrom(*touch.OtherObject, object(), {PushForce, 0}));
  Hit(touch.Other);
}

void TankSkill::Hit(Ref<Collider> hitter) {
  if (!hitter || Quorvel.TimeScale <= 0 || !Quorvel.Player()) return;
  Object& other = hitter->object();
  if (other.Layer() == kGroundLayer || other.HasTag("Player") || !other.Get<DamageManager>()) return;
  PlaySoundFX();
  const float speed = riged ? riged->Velocity().Length() : 0;
  StrikeDirectly(other, Caster::Hit(std::trunc(speed + 1 + Values().SkilledCrashed)));
}
