#include "skills/jobs/shaman/helpers.h"

#include "characters/body/targets.h"
#include "characters/looks/split_character.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/physics/collider.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(SkillExploFriend, SkillBase) { FIELDS(Fx, Icon, Offset) }
DESCRIBE(WizardSkill7, SkillBase) { FIELDS(MySelf) }
DESCRIBE(WizardSkill8, StealthBuff) {}

void SkillExploFriend::started() {
  beginOnce();
  const Targets corpses = Targets::Creatures().Where([](const Object& creature) {
    return creature.Get<NPCCharacter>()->NameENG == "Skeleton" && creature.Get<NPCCharacter>()->IsPlayerTeam;
  });
  if (corpses.empty()) {
    Notice("No corpses around you.", "ไม่มีศพอยู่รอบๆตัวคุณ", Icon, "", 3, false);
    return Caster::CostNothing("S_CORPEXPLODE");
  }
  Caster::Worked("S_CORPEXPLODE");
  for (const Ref<Object>& corpse : corpses) burst(*corpse);
}

void SkillExploFriend::burst(Object& corpse) {
  SpawnEffect(Fx, corpse.Position() + Offset, 3);
  PlaySoundFX();
  DamagePackage hit = Caster::Hit(std::trunc((1 + Values().SkilledDamagePercent) * Caster::Damage()) + Caster::Wits());
  hit.PureDamage = true;
  for (const Ref<Object>& enemy : Targets::Enemies().Within(Values().SkilledRanged, corpse.Position()))
    StrikeDirectly(enemy, hit);
  corpse.Destroy();
}

void WizardSkill7::started() {
  beginOnce(0);
  for (int made = 0; made < Count(Values().SkilledPointPlus); ++made) {
    const Ref<Object> copy = SpawnEffect(MySelf, GroundBeside(object().Position(), Chance::Real(-1.5f, 1.5f)));
    const Ref<SplitCharacter> split = copy ? copy->Get<SplitCharacter>() : nullptr;
    if (!split) continue;
    split->LifeTime = Values().SkilledDuration;
    if (!Quorvel.Player()) continue;
    split->ApplyHP(Values().SkilledHealthPercent * Quorvel.Player()->HealthPointMax);
    copy->SendUpward("SetLeader", Quorvel.Player()->object());
  }
}

void WizardSkill8::started() {
  StealthBuff::started();
  if (Player) Player->MoveSpeedBuff = Values().SkilledPointPlus;
}

void WizardSkill8::touchBegan(const Touch& touch) {
  if (!touch.OtherObject || !touch.OtherObject->HasTag("Enemy")) return;
  PlaySoundFX();
  Strike(touch.OtherObject, Caster::Spell(Values().SkilledDamage));
}

void WizardSkill8::disabled() {
  StealthBuff::disabled();
  if (Player) Player->MoveSpeedBuff = 0;
}
