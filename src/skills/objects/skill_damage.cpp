#include "skills/objects/skill_damage.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(SkillDamage, SkillBase) {
  FIELDS(Indicator, ActiveDelay, StunnerObj, Cooldown, Rig, Force, DestroyAfterHit, DestroyTime, FXAfterHit,
         HittedDestroy, PureDamage, ToTargetAtFront, TorqueSpeed, EQPower, EQDuration, MoveDirection, MoveTime,
         TargetHitActive, CurveMove, ForceUp, CurveSpeed, Homing, Breakable, BreakDistance, ForceY, SFXAfterUse)
  METHODS(ActiveSkill, SkillActive)
}
DESCRIBE(SkillStunner, Component) {
  FIELDS(LifeTime)
  METHODS(ApplySkillDamage)
}

void SkillDamage::started() {
  PlaySoundStartUsing();
  if (SkillValues) Run(activation());
  if (MoveDirection != Vec2() && Quorvel.Player())
    Quorvel.Player()->Dash({-Caster::Facing() * MoveDirection.x, MoveDirection.y}, MoveTime);
}

Routine SkillDamage::activation() {
  co_await Seconds(ActiveDelay);
  co_await Until([] { return Quorvel.TimeScale > 0; });
  Quorvel.Eq(Values().EQDuration, Values().EQPower);
  HitCount = Numbers::ToInt(Values().SkilledHitCount);
  LifeTime = Values().SkilledDuration;
  if (ActiveFirst) {
    SkillActive();
    object().Destroy(LifeTime);
  } else {
    launch();
  }
  object().SendUpward("ApplySkillValue", Argument::Record(Values()));
}

// --- flying

void SkillDamage::launch() {
  if (Rig) Rig->SetAngularVelocity(object().Scale().x * TorqueSpeed);
  if (ToTargetAtFront) return throwAtFront();
  if (Rig) Rig->Push({-Caster::Facing() * Force.x, Force.y});
}

void SkillDamage::throwAtFront() {
  const Ref<Object> thrower = Caster::Carrier();
  const Ref<Object> target = thrower ? Targets::Enemies().InFrontOf(*thrower).Nearest(thrower->Position()) : nullptr;
  if (target) Log::Info("Target is ", target->Name());
  if (target && CurveMove) return AddForceCurveToTarget(target);
  if (!Rig) return;
  const Vec3 way = target ? (target->Position() - object().Position()).Normalized() : Vec3(-Caster::Facing(), 0);
  Rig->Push({way.x * Force.x, way.y + Chance::Real(-ForceY, ForceY) / 100});
  if (!target) Rig->SetGravityScale(1);
}

void SkillDamage::AddForceCurveToTarget(Ref<Object> target) {
  if (!target) return;
  if (Quorvel.ShowDebugObj) DebugGUI::DrawMark(target->Position().xy(), Colors::Red, 0.02f, 1);
  choosedTarget = target;
  directionCurve = target->Position() - object().Position();
  if (Rig) Rig->Push({0, ForceUp});
}

void SkillDamage::physicsStep() {
  if (!CurveMove) return;
  if (choosedTarget && Homing) directionCurve = choosedTarget->Position() - object().Position();
  object().SetPosition(object().Position() + directionCurve.Normalized() * GameFrameTime() * CurveSpeed);
}

void SkillDamage::frame() {
  showIndicator();
  if (actived) return;
  timeCount += GameFrameTime();
  if (Cooldown > 0 && timeCount >= Cooldown)
    ActiveSkill();
  else if (!ActiveFirst && Cooldown <= 0 && LifeTime > 0 && timeCount >= LifeTime)  // it has met nobody
    object().Destroy();
}

void SkillDamage::showIndicator() {
  if (Indicator.empty() || !Quorvel.Player()) return;
  const bool wanted = Quorvel.HasFX && Distance(Quorvel.Player()->object().Position(), object().Position()) <= 3;
  if (wanted && !indicator && Quorvel.emotion)
    indicator = Quorvel.emotion->SpawnEmotion(Indicator, object(), {0, 0.5f, 0}, true);
  if (!wanted && indicator) indicator->Destroy();
}

void SkillDamage::touchBegan(const Touch& touch) {
  if (!touch.OtherObject) return;
  if (!touch.IsTrigger && IsGround(*touch.OtherObject)) PlayBoundSoundFX();
  if (Cooldown <= 0 && !actived && !ActiveFirst && TargetHitActive) hitActive(*touch.OtherObject);
}

void SkillDamage::hitActive(const Object& hit) {
  if (hit.HasTag("Enemy")) ActiveSkill();
  if (HittedDestroy && IsGround(hit)) destroyHitted();
}

// --- going off

void SkillDamage::ActiveSkill() {
  object().SendUpward("Activation", false);
  if (!std::exchange(actived, true)) {
    SkillActive();
    object().Destroy(3);
  }
  destroyHitted();
}

void SkillDamage::destroyHitted() {
  if (const Ref<Object> effect = SpawnEffect(FXAfterHit, object().Position(), 3))
    effect->SendUpward("ApplySkillValue", Argument::Record(Values()));
  if (DestroyAfterHit) object().Destroy(DestroyTime);
}

void SkillDamage::SkillActive() {
  if (SFXAfterUse) PlaySoundFX();
  Caster::MarkReady(SkillKey, false);
  const DamagePackage hit = blast();
  bool hitSomething = strikeAround(hit);
  if (Breakable) hitSomething |= BreakProps(object().Position(), BreakDistance, hit);
  if (!hitSomething) return;
  Quorvel.Eq(EQDuration, EQPower);
  if (!SFXAfterUse) PlaySoundFX();
}

DamagePackage SkillDamage::blast() const {
  const SkilledValuesData& v = Values();
  DamagePackage hit = Caster::Hit(v.SkilledDamage);
  if (v.SkilledDamagePercent != 0) hit.Damage += (1 + v.SkilledDamagePercent) * Caster::Damage();
  hit.MinimumDamage = v.SkilledDamage;
  hit.PureDamage = PureDamage;
  hit.Team = Team;
  return hit;
}

bool SkillDamage::strikeAround(const DamagePackage& hit) {
  const float push = Values().SkilledPushBack;
  gatherHit(Values().SkilledRanged * (Caster::Rides() ? 1.5f : 1));
  for (const Ref<CharacterSystem>& character : NpcHitted) {
    KnockAndStun(*character, AwayFrom(object(), character->object(), {push, push / 2}), StunnerObj, *this);
    StrikeDirectly(character->object(), hit);
  }
  return !NpcHitted.empty();
}

// --- stunning

void KnockAndStun(CharacterSystem& character, Vec2 impulse, const Ref<Object>& marker, SkillBase& skill) {
  if (!character.CanNocking) return;
  if (character.Get<Body>()) KnockBack(character.object(), impulse);
  if (const Ref<Object> mark = MarkStunned(marker, character)) mark->SendUpward("ApplySkillDamage", Ref(skill));
}

void SkillStunner::ApplySkillDamage(Ref<SkillBase> skill) {
  if (!skill) return;
  LifeTime = skill->Values().SkilledStun;
  const Ref<Object> holder = object().Parent();
  if (const Ref<CharacterSystem> character = holder ? holder->Get<CharacterSystem>() : nullptr)
    character->Stunned(LifeTime);
}
