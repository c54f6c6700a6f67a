#include "skills/jobs/merchant/turrets.h"

#include "characters/body/targets.h"
#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(SkillTurret, SkillBase) { FIELDS(Projectile, SoundShoot) }
DESCRIBE(Pellet, Component) { FIELDS(Share, Ranged, Speed, Offset, HitFX) }
DESCRIBE(TurretSkill, SkillBase) {
  FIELDS(ShootDeley, Gun, Shadow, GoundLayer, Shell, PointGun, ShootFX, FlashLight, SpawnFX)
}

// --- the post

void SkillTurret::started() {
  TimeTmp = static_cast<float>(Clock::Now());
  PlaySoundStartUsing();
}

// Its time runs on while the game is paused.
void SkillTurret::frame() {
  if (Quorvel.TimeScale <= 0) return;
  for (const Ref<NPCCharacter>& creature : Find::All<NPCCharacter>())
    if (CountTo(timeShoot, 0.5f)) shootAt(creature->object().Position());
  if (Clock::Now() > TimeTmp + LifeTime) object().Destroy();
}

void SkillTurret::shootAt(Vec3) {
  SpawnEffect(Projectile, object().Position(), 3);
  PlayOneOf(SoundShoot, object().Position());
}

void Pellet::started() {
  from_ = object().Position() + Offset;
  target_ = Targets::Enemies().StillHostile().Within(Ranged, from_).Nearest(from_);
  to_ = GroundBeside(object().Position(), Chance::Real(-3, 3));
}

void Pellet::frame() {
  if (target_) to_ = target_->Position() + Vec3(0, 0.5f);
  const float way = std::max(Distance(from_, to_), 3.0f);
  flown_ += Speed * GameFrameTime() / way;
  object().SetPosition(Lerp(from_, to_, flown_) + Vec3(0, flown_ * (1 - flown_) * way * 0.6f));
  if (flown_ < 1) return;
  Strike(target_, Caster::Hit(Share * Caster::Damage()));
  SpawnEffect(HitFX, to_, 1);
  object().Destroy();
}

// --- the tower

void TurretSkill::frame() {
  if (Quorvel.TimeScale <= 0 || !liveOn()) return;
  const Vec3 here = object().Position();
  const Targets near = Targets::Enemies().With<NPCCharacter>().StillHostile().Within(Values().SkilledRanged, here);
  if (!near.empty()) TargetSelected = near.Nearest(here, Targets::OnTie::Last)->Get<NPCCharacter>();
  layShadow();
  if (!TargetSelected || !Quorvel.Player()) return;
  aim();
  if (CountTo(timeShootTmp, ShootDeley, GameFrameTime())) shoot();
}

void TurretSkill::layShadow() {
  for (const int layer : GoundLayer) {
    const std::optional<RayHit> ground = Physics::Ray(object().Position().xy(), {0, -1}, 20, {layer});
    if (!ground || !Shadow) continue;
    Shadow->SetUp(ground->Normal);
    Shadow->SetPosition(ground->Point);
  }
}

void TurretSkill::aim() {
  if (!Gun) return;
  Gun->SetScale({-object().Scale().x, Gun->Scale().y, Gun->Scale().z});
  Gun->SetRotation(
      LerpAngle(Gun->Rotation(), roationTo(TargetSelected->object().Position(), object().Position()), 0.2f));
}

void TurretSkill::shoot() {
  StrikeDirectly(TargetSelected->object(), Caster::Hit(2 * (Values().SkilledDamagePercent + 1) * Caster::Damage()));
  Play(ShootFX);
  Show(FlashLight);
  Run(Later(0.2f, [this] { Show(FlashLight, false); }));
  PlaySoundFX();
  if (PointGun) SpawnEffect(Shell, PointGun->Position(), 3);
}

void TurretSkill::puff() { SpawnEffect(SpawnFX, object().Position() - Vec3(0, 0.5f), 3); }
