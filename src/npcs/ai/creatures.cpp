#include "npcs/ai/creatures.h"

#include "characters/body/character_system.h"
#include "core/ext/ext.h"
#include "engine/base/chance.h"
#include "engine/drawing/light.h"
#include "engine/drawing/particles.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"

DESCRIBE(CSAnimation, Component) {
  FIELDS(Character, AnimationSprite, Self, FX, TimeDuration, TimeBackDuration, SizeMelee, TargetTag)
  METHODS(OnAttack)
}
DESCRIBE(VerticalSpawner, Component) { FIELDS(Enemy, SpawnRate, VirticalPosition) }
DESCRIBE(HeadLighting, Component) { FIELDS(Image, Lighting) }

void CSAnimation::OnAttack() {
  if (state != Phase::Ready) return;
  state = Phase::Striking;
  timeTmp = 0;
  hurtAllAround();
  if (FX) FX->Play();
}

void CSAnimation::hurtAllAround() {
  if (!Character) return;
  for (const Ref<Collider>& collider : Physics::InCircle(object().Position().xy(), SizeMelee)) {
    if (!collider || !Ext::Has(TargetTag, collider->object().Tag())) continue;
    DamagePackage hit;
    hit.Attacker = Character;
    hit.Damage = Character->Damage;
    hit.ByNPC = true;
    collider->object().SendUpward("ApplyDamage", Argument::Record(hit));
  }
}

void CSAnimation::frame() {
  if (!Self || state == Phase::Ready) return;
  const bool strikes = state == Phase::Striking;
  if (AnimationSprite.size() > 1) Self->Image = AnimationSprite[strikes ? 1 : 0];
  timeTmp += Clock::FrameTime();
  if (timeTmp < (strikes ? TimeDuration : TimeBackDuration)) return;
  state = strikes ? Phase::Returning : Phase::Ready;
  timeTmp = 0;
}

void VerticalSpawner::started() {
  if (SpawnRate * 100 <= static_cast<float>(Chance::Whole(0, 99))) return;
  SpawnedObj = Object::Copy(Enemy, object().Position() + Vec3(0, Chance::Real(-1, 1) * VirticalPosition / 100), 0);
}
