#include "skills/objects/area_damage.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/physics/collider.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_damage.h"
#include "skills/objects/skill_steps.h"
#include "world/resources/resource_object.h"

DESCRIBE(SkillHitDamage, SkillBase) { FIELDS(SpawnObject, Point) }
DESCRIBE(SpikerGround, SkillBase) {
  FIELDS(StunnerObj, Obj, Cooldown, Force, PushUp, Spiker, SpawnRate)
  METHODS(ActiveSkill, SkillActive)
}
DESCRIBE(Flurry, SkillBase) { FIELDS(Ranged, Damage, Tags, Offset) }

// --- the strike in front

void SkillHitDamage::started() {
  const SkilledValuesData& v = Values();
  beginOnce();
  showBursts();
  for (const Ref<Object>& enemy : Targets::Enemies()
                                      .With<NPCCharacter>()
                                      .Within(v.SkilledRanged, object().Position())
                                      .InFrontOf(object())
                                      .First(std::floor(v.SkilledHitCount) + 1)) {
    if (v.SkilledDamage > 0) StrikeDirectly(enemy, Caster::Hit(v.SkilledDamage + Caster::Wits()));
    if (v.SkilledDamagePercent > 0)
      StrikeDirectly(enemy, Caster::Hit(Caster::Damage() * (1 + v.SkilledDamagePercent) + Caster::Wits()));
  }
  PlaySoundFX();
}

void SkillHitDamage::showBursts() {
  if (!SpawnObject || !Point) return;
  Mirror(object(), Caster::Facing());
  for (int burst = 0; burst < 4; ++burst) SpawnEffect(SpawnObject, Point->Position() + Vec3(Chance::Real(-3, 3), 0), 3);
}

// --- the running spike

void SpikerGround::started() {
  PlaySoundStartUsing();
  if (!SkillValues) return Log::Info("<color=red>SkillValues is null</color>");
  Inz();
  HitCount = Numbers::ToInt(Values().SkilledHitCount);
  dirX = -Caster::Facing();
}

void SpikerGround::frame() {
  if (!liveOn() || Quorvel.TimeScale <= 0) return;
  const Vec3 ahead = object().Position() + Vec3(dirX * Force.x * Quorvel.TimeScale, 0);
  BreakProps(ahead, 2, hit());
  object().SetPosition(OnGround(ahead, 1));
  if (Quorvel.ShowDebugObj) DebugGUI::DrawPoint(object().Position(), Colors::Red, 1);
  spawnTimeTmp -= GameFrameTime();
  if (spawnTimeTmp > 0) return;
  SpawnEffect(Spiker, object().Position(), 2);
  spawnTimeTmp = SpawnRate;
}

void SpikerGround::touchBegan(const Touch& touch) {
  if (touch.IsTrigger) SkillActive();
}

void SpikerGround::ActiveSkill() {
  object().SendUpward("Activation", false);
  SkillActive();
  object().Destroy(3);
  PlayBoundSoundFX();
}

void SpikerGround::SkillActive() {
  PlaySoundFX();
  gatherHit(Values().SkilledRanged);
  for (const Ref<CharacterSystem>& character : NpcHitted) {
    KnockAndStun(*character, {0, PushUp}, StunnerObj, *this);
    StrikeDirectly(character->object(), hit());
  }
}

DamagePackage SpikerGround::hit() const {
  DamagePackage hit = Caster::Hit(Values().SkilledDamage + (1 + Values().SkilledDamagePercent) * Caster::Damage());
  hit.Team = Team;
  return hit;
}

// --- the flurry

void Flurry::started() {
  begin();
  if (Quorvel.Player()) Damage = Caster::Damage() * Values().SkilledPointPlus;
}

void Flurry::frame() {
  if (liveOn() && TimeTmp < 1 && Quorvel.TimeScale > 0 && CountTo(timeTmp, every_, GameFrameTime())) strike();
}

void Flurry::lateFrame() { StayWithPlayer(object(), Offset); }

void Flurry::strike() {
  PlaySoundFXAtPlayer();
  Caster::Swing();
  for (const Ref<Object>& target : Targets::Touching(object().Position(), Ranged, Tags)) {
    if (showsCombo_) target->SendUpward("MustShowCombo");
    if (!target->Get<ResourceObject>()) Strike(target, Caster::Hit(Damage));
  }
}
