#include "skills/jobs/shaman/homing_skulls.h"

#include "characters/body/targets.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(WizardSkill1, SkillBase) { FIELDS(Ghost, YOffset) }
DESCRIBE(SkullFinder, Component) {
  FIELDS(LifeTime, TargetTags, Ranged, Speed, RandomSize, NoiseSpeed, NoiseSize, RandomNoiseSpeed, FX, SoundsFX,
         BreakSoundsFX)
  METHODS(ApplySkillValue)
}

void WizardSkill1::started() {
  beginOnce(3);
  for (int made = 0; made < Count(Values().SkilledPointPlus) && Caster::Carrier(); ++made) {
    const Vec3 place = Caster::Carrier()->Position() + Vec3(Chance::Real(-2.5f, 2.5f), YOffset);
    if (const Ref<Object> skull = SpawnEffect(Ghost, place)) skull->Send("ApplySkillValue", Argument::Record(Values()));
  }
}

void SkullFinder::started() {
  constexpr float kFar = 10000;
  spawnPosition = Caster::Carrier() ? Caster::Carrier()->Position() : object().Position();
  spawnerFacing = Caster::Facing();
  targetToGo = spawnPosition + Vec3(-spawnerFacing * kFar, Chance::Real(-10, 10));
  if (!RandomNoiseSpeed) return;
  for (float* noise : {&NoiseSpeed.x, &NoiseSpeed.y, &NoiseSize}) *noise *= Chance::Real(0.5f, 2);
}

void SkullFinder::frame() {
  if (Quorvel.TimeScale < 1) return;
  if (CountTo(timeTmp, LifeTime, Clock::FrameTime())) return object().Destroy();
  const float away = Distance(targetToGo, object().Position());
  avoidGround(-1);
  avoidGround(1);
  ChoosedTarget = findingTarget();
  if (ChoosedTarget) hunt(away);
  if (away < 2 && (!ChoosedTarget || hited)) stray();
  fly(away);
}

void SkullFinder::avoidGround(float way) {
  const std::optional<RayHit> ground = Physics::Ray(object().Position().xy(), {0, way}, 1, kGround);
  if (!ground || ground->Distance <= 0) return;
  targetToGo += Vec3(ground->Normal * 5);
  object().SetPosition(Vec2(object().Position().x, ground->Point.y - way));
}

Ref<NPCCharacter> SkullFinder::findingTarget() {
  const Vec3 here = object().Position();
  Targets near = Targets::Tagged(TargetTags).With<NPCCharacter>().CloserThan(Ranged, here);
  if (firstAimTimeTmp > 0) near = std::move(near).InFrontOf(spawnPosition, spawnerFacing);
  firstAimTimeTmp -= GameFrameTime() * static_cast<float>(TargetTags.size());
  const Ref<Object> nearest = near.Nearest(here);
  if (!nearest || IsGroundBetween(here.xy(), nearest->Position().xy() + Vec2(0, 1), 3)) return {};
  return nearest->Get<NPCCharacter>();
}

// It flies a step above the ground, so it goes for the chest and not for the feet.
void SkullFinder::hunt(float away) {
  if (hited) {
    hited = !CountTo(timeHitted, 1, GameFrameTime());
    return;
  }
  targetToGo = ChoosedTarget->object().Position() + Vec3(0, 1);
  if (away > 1 || Distance(targetToGo, object().Position()) > 1) return;
  hited = true;
  ChoosedTarget->Stunned(0.3f);
  PlayOneOf(SoundsFX, object().Position());
  Strike(ChoosedTarget->object(), Caster::Spell(skill.SkilledDamage));
}

void SkullFinder::stray() {
  targetToGo =
      object().Position() + Vec3(Chance::Real(-RandomSize, RandomSize), Chance::Real(-RandomSize / 2, RandomSize));
}

void SkullFinder::fly(float away) {
  const auto now = static_cast<float>(Clock::Now());
  const Vec3 wobble = Vec3(std::cos(now * NoiseSpeed.x), std::sin(now * NoiseSpeed.y)) * NoiseSize;
  const Vec3 way = (targetToGo - object().Position()).Normalized() + wobble;
  object().SetPosition(object().Position() + way * Speed * GameFrameTime());
  if (away > 0.1f) object().SetRotation(way.xy().Angle() + 90);
}

void SkullFinder::disabled() {
  if (SpawnEffect(FX, object().Position(), 3)) PlayOneOf(BreakSoundsFX, object().Position());
}
