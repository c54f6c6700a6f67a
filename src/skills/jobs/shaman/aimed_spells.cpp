#include "skills/jobs/shaman/aimed_spells.h"

#include "characters/body/targets.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/shapes.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(WizardSkill2, SkillBase) { FIELDS(TargetTags, Ranged, LineRender, ShootFX, HitFX) }
DESCRIBE(WizardSkill3, SkillBase) { FIELDS(Icon, TargetTags, Meteore, Force, Offset) }
DESCRIBE(Wizard_Meteorite, SkillBase) { FIELDS(BreakFX, HitFX, Rig, TargetTags, MeteorLifeTime, FrameCycle) }
DESCRIBE(WizardSkill6, SkillBase) { FIELDS(Push, TargetTags) }
DESCRIBE(WizardPush, Component) {
  FIELDS(Dir, TargetTags, Speed, FX, HitFX, Offset)
  METHODS(RemoveThis)
}

namespace {
void missTarget(const std::string& key) {
  Warn("No target!", "ไม่มีเป้าหมาย", key);
  Caster::CostNothing(key);
}

// The last tag that has anybody in front decides.
Ref<Object> nearestInFront(const std::vector<std::string>& tags, Vec3 from, Targets::OnTie onTie) {
  Ref<Object> target;
  for (const std::string& tag : tags)
    if (Ref<Object> found = Targets::Tagged({tag}).InFrontOf(from, Caster::Facing()).Nearest(from, onTie))
      target = found;
  return Caster::Carrier() ? target : nullptr;
}
}  // namespace

// --- the beam

void WizardSkill2::started() {
  Inz();
  object().Destroy(2);
  const Vec3 here = object().Position();
  const Ref<Object> caster = Caster::Carrier();
  const Ref<Object> target =
      caster ? Targets::Tagged(TargetTags).CloserThan(Ranged, here).InFrontOf(*caster).Nearest(here) : nullptr;
  if (!target) return missTarget("WIZARD2");
  Strike(target, Caster::Spell(Values().SkilledDamage));
  SpawnEffect(HitFX, target->Position(), 3);
  drawBeam(*target);
  PlaySoundStartUsing();
  Caster::Worked("WIZARD2");
}

void WizardSkill2::drawBeam(const Object& target) {
  const Ref<NPCCharacter> npc = target.Get<NPCCharacter>();
  const Vec3 from = Caster::Carrier()->Position() + Vec3(0, Caster::Rides() ? 2 : 0.85f);
  if (const Ref<Object> flash = SpawnEffect(ShootFX, from, 3)) flash->SetScale(object().Scale());
  if (LineRender) LineRender->Points = {from, target.Position() + (npc ? npc->AimOffset : Vec3(0, 0.3f)) / 2};
}

void WizardSkill2::frame() {
  if (LineRender) LineRender->StartColor.a = LineRender->EndColor.a *= 0.9f;
}

// --- the star

void WizardSkill3::started() {
  Inz();
  object().Destroy(10);
  const Vec3 here = object().Position();
  const Ref<Object> target = nearestInFront(TargetTags, here, Targets::OnTie::First);
  if (!target) {
    Notice("No target!", "ไม่มีเป้าหมาย", Icon, "WIZARD3");
    return Caster::CostNothing("WIZARD3");
  }
  const Ref<Object> star = Meteore ? Object::Copy(Meteore->object(), here + Offset) : nullptr;
  if (!star) return;
  Caster::Worked("WIZARD3");
  Mirror(*star, -object().Scale().x);
  const Ref<Wizard_Meteorite> meteor = star->Get<Wizard_Meteorite>();
  meteor->SkillValues = SkillValues;
  meteor->BoundSound = BoundSound;
  meteor->SoundFX = SoundFX;
  meteor->SoundStartUsing = SoundStartUsing;
  Push(*star, ((target->Position() - here).Normalized().xy() - Vec2(0, 0.5f)) * Force);
}

void Wizard_Meteorite::started() {
  LifeTime = MeteorLifeTime;
  if (Rig) Rig->Spin(-object().Scale().x * Chance::Real(0, 5.5f));
  PlaySoundStartUsing();
}

void Wizard_Meteorite::frame() {
  if (Rig) Rig->SetSimulated(Quorvel.TimeScale > 0);
  if (Rig && FrameCycle) FrameCycle->SetScale({-1.0f / 3, FrameCycle->Scale().y, FrameCycle->Scale().z});
  liveOn();
}

void Wizard_Meteorite::touchBegan(const Touch& touch) {
  if (!touch.IsTrigger) return PlayBoundSoundFX();
  Quorvel.Eq(1, 5);
  touching(touch);
}

void Wizard_Meteorite::touching(const Touch& touch) {
  if (!touch.IsTrigger || !HasTagOf(touch.OtherObject, TargetTags)) return;
  if (Clock::Now() - timeHitTmp >= 0.1) {
    timeHitTmp = Clock::Now();
    Strike(touch.OtherObject, Caster::Spell(Values().SkilledDamage));
    PlaySoundFX();
    SpawnEffect(HitFX, object().Position(), 3);
  }
  LifeTime = std::min(LifeTime, TimeTmp + 3);
  if (Rig) Rig->SetVelocity({});
}

void Wizard_Meteorite::disabled() {
  const Ref<Object> rubble = SpawnEffect(BreakFX, object().Position(), 3);
  if (!rubble) return;
  PlaySoundFX();
  if (const Ref<Particles> pieces = rubble->Get<Particles>(); pieces && Rig)  // they fly on the way it went
    pieces->Drift.x = 10 * Rig->Velocity().x;
}

// --- the wave

void WizardSkill6::started() {
  object().Destroy();
  const Vec3 here = object().Position();
  const Ref<Object> target = nearestInFront(TargetTags, here, Targets::OnTie::Last);
  if (!target) {
    Log::Info("<color=red>No Target</color>");
    return missTarget("WIZARD6");
  }
  logCandidates();
  Log::Info("Target is <color=yellow>", target->Name(), "</color>");
  if (const Ref<Object> made = Push ? Object::Copy(Push->object(), here) : nullptr) {
    const Ref<WizardPush> wave = made->Get<WizardPush>();
    wave->Values = Values();
    wave->TargetTags = TargetTags;
    wave->Dir = (target->Position() - here).Normalized();
    wave->Dir.y = std::clamp(wave->Dir.y, -0.1f, 0.1f);
    if (object().Scale().x < 0) Mirror(*made, -1);
  }
  Caster::Worked("WIZARD6");
  PlaySoundStartUsing();
}

// A line for each that was the nearest when the search came to it.
void WizardSkill6::logCandidates() const {
  for (const std::string& tag : TargetTags) {
    float least = std::numeric_limits<float>::max();
    for (const Ref<Object>& enemy : Targets::Tagged({tag}).InFrontOf(*Caster::Carrier())) {
      const float away = Distance(enemy->Position(), object().Position());
      if (away <= least) Log::Info("Enemy Is In Front!!!");
      least = std::min(least, away);
    }
  }
}

void WizardPush::enabled() {
  if (HitFX) HitFX->object().Hide();
  if (FX) FX->object().Show();
  RemoveThis();  // it runs along the ground from its first moment
}

void WizardPush::frame() {
  object().SetPosition(
      OnGround(object().Position() - Vec3(0, Offset.y) + Dir.Normalized() * Speed * GameFrameTime(), 1) + Offset);
  timeLeft_ -= GameFrameTime();
  if (timeLeft_ <= 0) object().Destroy();
}

void WizardPush::touchBegan(const Touch& touch) {
  const Ref<Object> other = touch.OtherObject;
  const Ref<CharacterSystem> character = HasTagOf(other, TargetTags) ? other->Get<CharacterSystem>() : nullptr;
  if (!character) return;
  if (HitFX) HitFX->object().Show();
  if (character->IsPushable) KnockBack(*other, AwayFrom(object(), *other, Vec2(1, 0.5f) * Values.SkilledPushBack));
  Strike(other, Caster::Spell(Values.SkilledDamage));
}
