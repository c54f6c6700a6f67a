#include "skills/jobs/farmer/stampede.h"

#include "characters/body/targets.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/physics/physics.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(FarmRoam, SkillBase) { FIELDS(CowObj, SpawnSize) }
DESCRIBE(CowAttack, Component) { FIELDS(GroundLayer, GroundFX, SpawnTime, Audio, Animation, Duration, SpeedMove) }

void FarmRoam::started() {
  beginOnce();
  for (int made = 0; made < Count(Values().SkilledHitCount); ++made) {
    const Ref<Object> cow = SpawnEffect(CowObj, GroundBeside(object().Position(), Chance::Real(-SpawnSize, SpawnSize)));
    if (!cow) return;
    cow->SetScale({Caster::Facing(), 1, 1});
    const Ref<CowAttack> run = cow->Need<CowAttack>();
    run->SkillValue = Values();
    run->Duration = std::min(run->Duration, Values().SkilledDuration);
  }
}

void CowAttack::physicsStep() {
  const Vec2 ahead = object().Position().xy() - Vec2(SpeedMove * object().Scale().x * GameFrameTime(), 0);
  const std::optional<RayHit> ground = Physics::Ray(ahead + Vec2(0, 1), {0, -1}, Physics::kEndless, {GroundLayer});
  object().SetPosition(ground ? ground->Point : ahead);
}

void CowAttack::frame() {
  const Vec3 above = object().Position() + Vec3(0, 2);
  const bool atWall =
      bool(Physics::Ray(above.xy(), Vec2(-object().Scale().x, 0).Turned(object().Rotation()), 2, kGround));
  if (atWall || CountTo(timeCounter, Duration, GameFrameTime())) return object().Destroy();
  object().SetUp(GroundNormal(above));
  if (Animation) Animation->Speed = Quorvel.TimeScale;
  if (Audio) Audio->Volume = Quorvel.SFXVolume;
  if (Quorvel.TimeScale <= 0) return;
  raiseDust();
  if (CountTo(timeTmpAtk, 0.5f, GameFrameTime())) toss();
}

void CowAttack::raiseDust() {
  for (SFXInstance& puff : sfxList) puff.Timer += GameFrameTime();
  std::erase_if(sfxList, [](const SFXInstance& puff) { return !puff.GO || puff.Timer >= puff.Duration; });
  if (!CountTo(timeTmp, SpawnTime, GameFrameTime())) return;
  const Ref<Object> dust = SpawnEffect(Chance::Pick(GroundFX), object().Position(), 2);
  if (!dust) return;
  dust->SetScale({-object().Scale().x, 1, 1});
  sfxList.push_back({dust, 0, 3});
}

void CowAttack::toss() {
  DamagePackage hit = Caster::Hit((SkillValue.SkilledDamagePercent + 1) * Caster::Damage());
  hit.PureDamage = true;
  for (const Ref<Object>& enemy : Targets::Enemies().Within(SkillValue.SkilledRanged, object().Position())) {
    StrikeDirectly(enemy, hit);
    Push(*enemy, AwayFrom(object(), *enemy, {10, 5}));
  }
}

void CowAttack::destroyed() { Quorvel.SpawnSmokePoint(object().Position()); }
