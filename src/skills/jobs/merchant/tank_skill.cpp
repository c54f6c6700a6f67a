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
DESCRIBE(WheelHiter, Component) { FIELDS(Tank) }

void TankSkill::touchBegan(const Touch& touch) {
  shove(touch);
  Hit(touch.Other);
}

void TankSkill::shove(const Touch& touch) {
  if (riged && touch.OtherObject && touch.OtherObject->HasTag("Player") && Quorvel.TimeScale > 0)
    riged->Push(AwayFrom(*touch.OtherObject, object(), {PushForce, 0}));
}

void TankSkill::Hit(Ref<Collider> hitter) {
  if (!hitter || hitter->IsTrigger || Quorvel.TimeScale <= 0 || !Quorvel.Player()) return;
  const Ref<DamageManager> victim = hitter->object().GetUpward<DamageManager>();  // of a creature it meets the feet
  if (hitter->object().Layer() == kGroundLayer || !victim || victim->object().HasTag("Player")) return;
  PlaySoundFX();
  const float speed = riged ? riged->Velocity().Length() : 0;
  StrikeDirectly(victim->object(), Caster::Hit(std::trunc(speed + 1 + Values().SkilledCrashed)));
}

void WheelHiter::touchBegan(const Touch& touch) {
  if (Tank) Tank->Hit(touch.Other);
}
