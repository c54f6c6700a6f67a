#include "skills/jobs/hunter/explosives.h"

#include "characters/body/targets.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/time/clock.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(HunterRemote, Component) {
  FIELDS(EQPower, EQDuration)
  METHODS(ApplySkillValue, Activation)
}
DESCRIBE(Missile, Component) {
  FIELDS(SkillValue, Speed, RoationSpeed, Target, FXObject, FX, FXs, ExplosionSound)
  METHODS(Explosion, Explosioned)
}
DESCRIBE(HunterRocket, SkillBase) { FIELDS(TargetTag, Rocket, ShootNum) }

void HunterRemote::Activation(bool) { Quorvel.Eq(EQDuration, EQPower); }

void HunterRocket::started() {
  beginOnce();
  ShootNum = Numbers::ToInt(Values().SkilledPointPlus);
  Shooting();
}

void HunterRocket::Shooting() {
  const Targets targets =
      Targets::Tagged({TargetTag}).NearestFirst(object().Position()).First(static_cast<float>(ShootNum));
  for (const Ref<Object>& target : targets) ShootRocket(target);
  for (int shot = 0; targets.empty() && shot < ShootNum; ++shot) ShootRocket({});
}

void HunterRocket::ShootRocket(Ref<Object> target) {
  const Ref<Object> made = Rocket ? Object::Copy(Rocket->object(), object().Position()) : nullptr;
  if (!made) return;
  made->Get<Missile>()->ApplyTarget(target, Values());
  made->Get<Missile>()->ExplosionSound = SoundFX;
}

void Missile::ApplyTarget(Ref<Object> target, const SkilledValuesData& value) {
  Target = target;
  skillValue = value;
  timeTmp = 0;
}

void Missile::started() {
  targetToGo = object().Position() + Vec3(static_cast<float>(Chance::Whole(-10, 10)), 100);
  lastPosition = object().Position();
}

void Missile::frame() {
  if (Quorvel.TimeScale <= 0) return;
  if (Target && SkillValue) {
    if (Distance(Target->Position(), object().Position()) <= 0.5f) return Explosion();
    targetToGo = Lerp(targetToGo, Target->Position(), 0.1f);
  }
  fly();
  if (CountTo(timeTmp, skillValue.SkilledDuration, GameFrameTime()) || hasStopped()) return Explosioned();
  if (CountTo(frameCount, 0.2f, Clock::FrameTime())) lastPosition = object().Position();
}

void Missile::fly() {
  const Vec3 dir = (targetToGo - object().Position()).Normalized();
  object().SetPosition(object().Position() + dir * Speed * (Clock::FrameTime() + GameFrameTime()));
  object().SetRotation(LerpAngle(object().Rotation(), dir.xy().Angle() - 90, RoationSpeed * Clock::FrameTime()));
}

// Once its target is gone it ends up circling the last place it knew.
bool Missile::hasStopped() const {
  const float step = Speed * Clock::FrameTime();
  if (Target || Distance(object().Position(), lastPosition) >= step) return false;
  Log::Info("<color=red>Stop!!!</color> ", step);
  if (Quorvel.IsConsoled) DebugGUI::DrawMark(object().Position().xy(), Colors::Red, 0.1f, 100, 0.3f);
  return true;
}

void Missile::Explosion() {
  if (Quorvel.Player()) Strike(Target, Caster::Hit(skillValue.SkilledDamage));
  Explosioned();
}

void Missile::Explosioned() {
  if (FX) FX->SetParent({});
  if (FX) FX->Destroy(3);
  for (const Ref<Particles>& trail : FXs) Stop(trail);
  PlayOneOf(ExplosionSound, object().Position());
  SpawnEffect(FXObject, object().Position(), 3);
  object().Destroy();
}
