#include "skills/jobs/boxer/blows.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "hud/feedback/emotion_manager.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"
#include "world/resources/resource_object.h"

DESCRIBE(ExplosionBlood, SkillBase) {
  FIELDS(FX)
  METHODS(ActiveSkill)
}
DESCRIBE(Berserker_Skill2, Flurry) {}
DESCRIBE(HeavyBlow, SkillBase) { FIELDS(Damage, Ranged, Tags, Force) }
DESCRIBE(Berserker_Skill5, HeavyBlow) {}
DESCRIBE(Berserker_Skill6, HeavyBlow) {}

void ExplosionBlood::started() {
  beginOnce();
  ActiveSkill();
}

void ExplosionBlood::ActiveSkill() {
  Log::Info("Active Skill");
  PlaySoundFX();
  Play(FX);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  const SkilledValuesData& v = Values();
  DamagePackage blast;
  blast.Damage = std::trunc(player->HealthPoint * v.SkilledDamagePercent);
  blast.Team = -1;
  for (const Ref<Object>& enemy : Targets::Enemies()
                                      .With<NPCCharacter>()
                                      .CloserThan(v.SkilledRanged, object().Position())
                                      .First(v.SkilledHitCount))
    StrikeDirectly(enemy, blast);

  DamagePackage price;  // dealt by nobody
  price.Damage = player->HealthPoint * v.SkilledPointPlus;
  price.PureDamage = true;
  price.Type = DamagesType::Any;
  player->ApplyDamage(price);
}

void HeavyBlow::started() {
  beginOnce(3);
  if (Quorvel.Player()) Damage = Caster::Damage() * Values().SkilledPointPlus;
  Attack();
  if (Quorvel.HasFX && Quorvel.emotion)
    Quorvel.emotion->SpawnPopUpText(Tr(english_, thai_), object().Position() + Vec3(0, 0.7f), Colors::Yellow, false,
                                    true, 7, 0);
}

void Berserker_Skill5::started() {
  Log::Info(Values().SkilledPointPlus);
  HeavyBlow::started();
}

void HeavyBlow::Attack() {
  if (!Quorvel.Player()) return;
  Caster::Swing();
  DamagePackage hit = Caster::Hit(Damage);
  hit.Force = {-Caster::Facing() * Force.x, Force.y};
  for (const Ref<Object>& target : Targets::Touching(object().Position(), Ranged, Tags)) {
    if (target->Get<ResourceObject>()) continue;
    PlaySoundFX();
    Strike(target, hit);
    target->SendUpward("ApplyPush", 1);
  }
}
