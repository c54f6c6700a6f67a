#include "skills/objects/lightning.h"

#include "characters/body/targets.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/shapes.h"
#include "engine/time/clock.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_damage.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(SkillThunder, SkillBase) { FIELDS(LightingObj, StunnerObj) }
DESCRIBE(Striker, Component) {
  FIELDS(Lightning, SpawnRate, SnapEndToTarget, MaxLightningCount, MinLightningCount, Target, Splash, SegmentCount,
         Size, ShockRate, StartColor, EndColor)
  METHODS(Setup)
}
DESCRIBE(Thunder, Component) {
  FIELDS(Target, Mats, FX, Size, SegmentCount, LifeTime, Splash, SnapToTarget, ShockRate, StartColor, EndColor, SFXs,
         Audio, Shooter)
  METHODS(ApplyStriker)
}

// --- the strike

void SkillThunder::started() {
  SoundFXMult = 10;
  PlaySoundFX();
  beginOnce();
  Quorvel.Eq(1, 10);
  if (!Caster::Carrier()) return;
  const Vec3 here = object().Position();
  if (Ref<Object> target =
          Targets::Enemies().InFrontOf(here, Caster::Facing()).Within(Values().SkilledRanged, here).Nearest(here))
    strike(*target);
  else
    SpawnEffect(LightingObj, GroundBeside(here, -Caster::Facing() * static_cast<float>(Chance::Whole(3, 5))), 3);
  PlaySoundFX();
}

void SkillThunder::strike(Object& target) {
  SpawnEffect(LightingObj, target.Position(), 3);
  const Ref<NPCCharacter> npc = target.Get<NPCCharacter>();
  const bool isProof = npc && !npc->CanStun;
  if (const Ref<Object> mark = isProof ? nullptr : SpawnEffect(StunnerObj, target.Position(), 0, target)) {
    mark->SetLocalPosition(npc ? npc->AimOffset / 2 : Vec3(0, 0.25f));
    if (const Ref<SkillStunner> stunner = mark->Get<SkillStunner>()) stunner->ApplySkillDamage(this);
  }
  DamagePackage hit = Caster::Hit(Caster::Damage() * (2 + Values().SkilledDamagePercent) + Caster::Wits());
  hit.PureDamage = true;
  StrikeDirectly(target, hit);
}

// --- the striker

void Striker::lateFrame() {
  if (Quorvel.TimeScale <= 0) return;
  timeFindTargetTmp -= Clock::FrameTime();
  if (timeFindTargetTmp <= 0) {
    Target = Targets::Enemies().CloserThan(8, object().Position()).Nearest(object().Position());
    timeFindTargetTmp = 1;
  }
  if (timeTmp < SpawnRate) {
    timeTmp += Clock::FrameTime();
    return;
  }
  for (int bolts = Chance::Whole(MinLightningCount, MaxLightningCount); bolts > 0; --bolts) throwBolt();
}

void Striker::throwBolt() {
  timeTmp = 0;
  if (const Ref<Object> bolt = Lightning ? Object::Copy(Lightning->object(), object().Position()) : nullptr)
    bolt->Get<Thunder>()->ApplyStriker(this);
  if (!skillValueData || !Quorvel.Player()) return;
  DamagePackage hit = Caster::Hit(Caster::Damage() * skillValueData->SkilledDamagePercent);
  hit.MinimumDamage = hit.Damage / 2;
  hit.PureDamage = true;
  hit.Type = DamagesType::Any;
  Strike(Target, hit);
}

// --- a bolt

void Thunder::enabled() {
  object().Destroy(LifeTime);
  if (FX) FX->StartColor = FX->EndColor = Colors::Clear;
  if (FX && !Mats.empty()) FX->Image = Chance::Pick(Mats);
  if (!Audio || SFXs.empty()) return;
  Audio->Clip = Chance::Pick(SFXs);
  Audio->Volume = Quorvel.SFXVolume * 0.5f;
}

void Thunder::ApplyStriker(Ref<Striker> striker) {
  if (!striker) return;
  Shooter = striker->object();
  Target = striker->Target;
  SnapToTarget = striker->SnapEndToTarget;
  Splash = striker->Splash;
  SegmentCount = striker->SegmentCount;
  Size = striker->Size;
  ShockRate = striker->ShockRate;
  StartColor = striker->StartColor;
  EndColor = striker->EndColor;
  if (Audio && Target) Audio->Play();
}

void Thunder::lateFrame() {
  if (Target && CountTo(timeTmp, ShockRate, Clock::FrameTime())) DrawThunder(object().Position(), Target->Position());
}

void Thunder::DrawThunder(Vec3 start, Vec3 end) {
  if (!FX || SegmentCount < 1) return;
  FX->StartColor = StartColor;
  FX->EndColor = EndColor;
  FX->Points = {Shooter ? Shooter->Position() : start};
  for (int i = 1; i < SegmentCount; ++i) {
    const auto fromEnds = static_cast<float>(i < SegmentCount / 2 ? i : SegmentCount - i);
    FX->Points.push_back(Lerp(start, end, static_cast<float>(i) / static_cast<float>(SegmentCount)) +
                         spark() * Splash * fromEnds);
  }
  if (SnapToTarget) FX->Points.back() = end;
}

Vec3 Thunder::spark() const { return {Chance::Real(-Size, Size) * 0.1f, Chance::Real(-Size, Size)}; }
