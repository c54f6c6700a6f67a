#include "items/definitions/item_equip_data.h"

#include "characters/damage/damage_package.h"
#include "engine/objects/component.h"

RECORD(ObjectSpawnInstance) { FIELDS(ObjectSpawn, Indicator) }

RECORD(ItemEquipData) {
  FIELDS(OnlyNight, FoodCraftSpeed, HealthPointRegen, EnergyRegen, FoodRegen, HealthPointRegenPercent,
         EnergyRegenPercent, FoodRegenPercent, FoodMaxPercent, FoodMax, Camo, Defend, MissChance, BlockRate, LifeSteal,
         DamageBack, NockBack, MoneyGain, Lucky, Option, AtkSpeed, MoveSpeed, SickPrevent, SpacePlus, EquipSprites,
         OffSprite, Hair)
  FIELDS(CanUseOnRide, ActionType, StandType, UseType, DamageType, Damage, Weight, Prenetrade, IntMult, AttackSize,
         Consume, ConsumeNum, ObjectSpawn, OverlapSpawn, ThrowForce, AngularForce, Offset, SpawnRadius, FX, Shell,
         ReloadSound, UsingSound, DamageSound, Dryfire)
  FIELDS(HP, HPPercent, Food, FoodPercent, Energy, EnergyPercent, Infected, TypePill, MessageUpward, Buff_MoveSpeed,
         Buff_MoveSpeed_Duration, Buff_AttackSpeed, Buff_AttackSpeed_Duration, Buff_Damage, Buff_Damage_Duration,
         Buff_Defend, Buff_Defend_Duration, Buff_Sick, Buff_Sick_Duration, Buff_Infect, Buff_Infect_Duration)
  FIELDS(LevelRequired, STRRequired, AGIRequired, INTRequired, levelSkill)
}

namespace {
const ObjectSpawnInstance* formOf(const std::vector<ObjectSpawnInstance>& forms, int form) {
  return form >= 0 && form < static_cast<int>(forms.size()) ? &forms[static_cast<size_t>(form)] : nullptr;
}
}  // namespace

Ref<Object> ItemEquipData::GetSpawnObject(int form) const {
  const ObjectSpawnInstance* found = formOf(ObjectSpawn, form);
  return found ? found->ObjectSpawn : nullptr;
}

Ref<Object> ItemEquipData::GetSpawnObjectIndicator(int form) const {
  const ObjectSpawnInstance* found = formOf(ObjectSpawn, form);
  return found ? found->Indicator : nullptr;
}

void ItemEquipData::ApplyIDToObject(const std::string& itemKey) const {
  for (const ObjectSpawnInstance& form : ObjectSpawn)
    if (form.ObjectSpawn) form.ObjectSpawn->Send("ApplyItemKey", itemKey);
}
