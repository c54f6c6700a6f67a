#include "skills/jobs/merchant/money_blows.h"

#include "characters/body/targets.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(MoneyAttack, SkillBase) {
  FIELDS(Damage, Ranged, FX)
  METHODS(ActiveSkill)
}
DESCRIBE(StolenSkill, SkillBase) {
  FIELDS(Icon, FX)
  METHODS(ActiveSkill)
}

void MoneyAttack::started() {
  beginOnce();
  Damage = Values().SkilledDamage;
  ActiveSkill();
}

void MoneyAttack::ActiveSkill() {
  const SkilledValuesData& v = Values();
  const float money = Played::Inventory() ? static_cast<float>(Played::Inventory()->Money) : 0;
  if (money < std::trunc(v.SkilledMoneyCostPercent * money)) return object().Destroy();
  Log::Info("Active Skill");
  for (const Ref<Object>& enemy : Targets::Enemies()
                                      .With<NPCCharacter>()
                                      .CloserThan(v.SkilledRanged, object().Position())
                                      .First(v.SkilledHitCount))
    StrikeDirectly(enemy, Caster::Hit(std::trunc(v.SkilledMoneyDamagePercent * money)));
  PlaySoundFX();
  Play(FX);
}

void StolenSkill::started() {
  beginOnce();
  ActiveSkill();
}

void StolenSkill::ActiveSkill() {
  if (!Caster::Carrier()) return;
  for ([[maybe_unused]] const Ref<Object>& somebody : Targets::Creatures().InFrontOf(*Caster::Carrier()))
    Log::Info("Ranged ", Values().SkilledRanged);
  const Targets debtors = Targets::Enemies()
                              .With<NPCCharacter>()
                              .InFrontOf(*Caster::Carrier())
                              .Within(Values().SkilledRanged, object().Position())
                              .First(Values().SkilledHitCount);
  if (debtors.empty()) {
    Log::Info("No Target!");
    Notice("No Target", "ไม่มีเป้าหมาย", Icon, SkillKey);
  } else {
    Play(FX);
  }
  for (const Ref<Object>& debtor : debtors) rob(*debtor->Get<NPCCharacter>());
  PlaySoundFX();
}

void StolenSkill::rob(NPCCharacter& enemy) {
  const SkilledValuesData& v = Values();
  const int amount = Chance::Whole(1, Numbers::ToInt(v.SkilledPointPlus));
  if (enemy.AI) enemy.AI->AttackFirst = true;
  PopWord(Str("+", amount), enemy.object().Position(), Colors::Yellow, 7);
  Caster::Earn(amount);
  StrikeDirectly(enemy.object(), Caster::Hit(v.SkilledDamage + (v.SkilledDamagePercent + 1) * Caster::Damage()));
}
