#include "skills/jobs/shaman/ground_spells.h"

#include "characters/body/targets.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(RisingRow, SkillBase) { FIELDS(Frequency, DamageDistance, StunnerObj) }
DESCRIBE(WizardSkill4, RisingRow) { FIELDS(IceWall, TargetTags) }
DESCRIBE(WizardSkill5, RisingRow) { FIELDS(Spike, TargetTag) }
DESCRIBE(WizardIcewall, Component) { FIELDS(Self, LifeTime, ScaleTo, Speed, Ani, Particle, SlowFX) }
DESCRIBE(Spiked, Component) { FIELDS(Size, Offset, Self) }

Ref<Object> RisingRow::raise(const Ref<Object>& thing, int index) {
  const Vec3 here = object().Position();
  const float ahead = (Frequency > 0 ? Frequency : 1) * static_cast<float>(index);
  const Vec3 place = OnGround({here.x - object().Scale().x * ahead, index == 0 ? here.y : nextY.value_or(here.y)}, 2);
  nextY = place.y;
  const Ref<Object> risen = SpawnEffect(thing, place);
  if (risen) risen->SetUp(GroundNormal(place + Vec3(0, 1)) + Vec2(Chance::Real(-0.1f, 0.1f), 0));
  return risen;
}

void RisingRow::hurt(Object& target) {
  const Ref<NPCCharacter> npc = target.Get<NPCCharacter>();
  if (!npc) return;
  StrikeDirectly(target, Caster::Spell(Values().SkilledDamage));
  npc->Stunned(Values().SkilledStun);
  if (const Ref<Object> mark = MarkStunned(StunnerObj, *npc)) mark->Destroy(Values().SkilledStun);
}

void WizardSkill4::started() {
  beginOnce(5);
  for (const std::string& tag : TargetTags)
    for (int index = 0; index < 5; ++index) {
      const Ref<Object> wall = raise(IceWall, index);
      if (!wall) return;
      if (Chance::Percent(50)) Mirror(*wall, -1);
      for (const Ref<Object>& target : Targets::Tagged({tag}).Within(DamageDistance, wall->Position())) hurt(*target);
    }
}

void WizardSkill5::started() {
  begin();
  targets = Targets::Tagged({TargetTag});
}

void WizardSkill5::frame() {
  if (!Spike || spawnIndex >= Count(Values().SkilledPointPlus)) return object().Destroy();
  if (Quorvel.TimeScale <= 0 || !CountTo(timeSpawnTmp, 0.01f, GameFrameTime())) return;
  Quorvel.Eq(0.2f, 1);
  const Vec3 place = raise(Spike, spawnIndex++)->Position();
  for (const Ref<Object>& target : Targets(targets).Within(DamageDistance, place)) {
    KnockBack(*target, {0, Values().SkilledPushBack});
    hurt(*target);
  }
}

// --- the wall

void WizardIcewall::enabled() {
  timeTmp = timeRemoveTmp = 0;
  if (Self) Self->object().SetScale(0);
  if (Ani) Ani->Play("wizard_icewall_up");
}

void WizardIcewall::frame() {
  if (Self) Self->object().SetScale(Lerp(Self->object().Scale(), ScaleTo, Speed));
  if (timeTmp < LifeTime)
    timeTmp += GameFrameTime();
  else
    sink();
}

void WizardIcewall::sink() {
  if (Ani && timeRemoveTmp == 0) Ani->Play("wizard_icewall_down");
  Stop(Particle);
  if (Self) Self->Tint.a *= 0.95f;
  if (CountTo(timeRemoveTmp, 5, Clock::FrameTime())) object().Destroy();
}

void WizardIcewall::touching(const Touch& touch) {
  if (!touch.OtherObject || !touch.OtherObject->HasTag("Enemy")) return;
  SlowPackage slow{.Duration = 0.3f, .Value = 0.3f, .FX = SlowFX};
  touch.OtherObject->SendUpward("ApplySlow", Argument::Record(slow));
}

// --- the thorn

void Spiked::started() {
  object().SetScale(object().Scale() * Chance::Real(Size.x, Size.y));
  object().SetPosition(object().Position() + Offset);
  if (Chance::Percent(50)) Mirror(object(), -1);
}

void Spiked::frame() {
  timeTmp += GameFrameTime();
  if (timeTmp < 0.3f) return;
  if (Self) Self->object().SetScale(Self->object().Scale() * 0.8f);
  if (!Self || (Self->object().Scale().x <= 0.1f && Self->object().Scale().y <= 0.1f)) object().Destroy();
}
