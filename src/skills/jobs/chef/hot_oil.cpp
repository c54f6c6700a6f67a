#include "skills/jobs/chef/hot_oil.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/physics/physics.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(OilSplashSpawner, SkillBase) { FIELDS(FX, FXLoop, OilObject, DelaySpawn) }
DESCRIBE(OilSplash, SkillBase) { FIELDS(Fx, FxUnderWater, FXDry, FXWet, PSDry, PSUnderWater, Offset, OilDuration) }

namespace {
bool isUnderWater() { return Quorvel.SceneConfig && Quorvel.SceneConfig->IsUnderWater; }
}  // namespace

void OilSplashSpawner::started() {
  begin();
  drip();
  Show(FX, !isUnderWater());
  Show(FXLoop, !isUnderWater());
}

void OilSplashSpawner::frame() {
  if (liveOn() && CountTo(timeSpawnTmp, DelaySpawn, GameFrameTime())) drip();
}

void OilSplashSpawner::drip() {
  if (const Ref<Object> puddle = SpawnEffect(OilObject, OnGround(object().Position(), 1)))
    puddle->SendUpward("ApplyValues", Argument::Record(Values()));
}

void OilSplash::started() {
  object().SetPosition(object().Position() + Offset);
  Show(FXWet, isUnderWater());
  Show(FXDry, !isUnderWater());
  begin();
  LifeTime = OilDuration;
}

void OilSplash::frame() {
  if (Physics::Ray(object().Position().xy(), {0, 1}, 0.1f, kGround)) object().Destroy();  // it lies under the ground
  liveOn();
  delayDamage -= GameFrameTime();
  if (const Ref<Particles> bubbles = isUnderWater() ? PSUnderWater : PSDry)
    bubbles->SimulationSpeed = Quorvel.TimeScale;
}

void OilSplash::touching(const Touch& touch) {
  if (Quorvel.TimeScale <= 0 || delayDamage > 0 || !touch.OtherObject || !touch.OtherObject->HasTag("Enemy")) return;
  delayDamage = 0.5f;
  PlaySoundFX();
  Play(isUnderWater() ? FxUnderWater : Fx);
  const float most = Values().SkilledDamage;
  DamagePackage hit = Caster::Hit(Chance::Real(most / 2, most));
  hit.MinimumDamage = most / 2;
  hit.Team = hit.Attacker ? hit.Attacker->Team : Team;
  hit.PureDamage = true;
  hit.Type = DamagesType::Any;
  Strike(touch.OtherObject, hit);
}
