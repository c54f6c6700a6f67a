#pragma once
#include <string>
#include <vector>

#include "engine/objects/ref.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"
#include "items/definitions/item_types.h"

class ItemData;
class Object;
enum class DamagesType : uint16_t;

// One form of an item that places or spawns something.
struct ObjectSpawnInstance {
  Ref<Object> ObjectSpawn;  // template
  Ref<Object> Indicator;    // template: shows where it would stand
};

// The numbers of an item: what it does when it is worn, held, used or eaten, and what it asks of its user.
struct ItemEquipData {
  Ref<ItemData> CurrentItem;  // the definition these numbers belong to

  // --- worn
  bool OnlyNight = false;  // its speeds count only outside the hours 6 to 18
  float FoodCraftSpeed = 0;
  float HealthPointRegen = 0, EnergyRegen = 0, FoodRegen = 0;                       // a game second
  float HealthPointRegenPercent = 0, EnergyRegenPercent = 0, FoodRegenPercent = 0;  // share of the maximum
  float FoodMaxPercent = 0, FoodMax = 0;
  float Camo = 0;  // chance that creatures overlook the wearer
  int32_t Defend = 0;
  float MissChance = 0, BlockRate = 0;
  float LifeSteal = 0, DamageBack = 0, NockBack = 0, MoneyGain = 0;
  float Lucky = 0;
  int32_t Option = 0;
  float AtkSpeed = 1, MoveSpeed = 1;  // added to the wearer's multipliers
  float SickPrevent = 0;
  float SpacePlus = 0;
  std::vector<Picture> EquipSprites;  // for the parts of the slot, in their order
  Picture OffSprite;
  Picture Hair;  // covers the wearer's own hair

  // --- held
  bool CanUseOnRide = false;
  int32_t ActionType = 0;  // animation; of a hair style its number
  int32_t StandType = 1;
  DoActionType UseType = DoActionType::MeleeAttack;
  DamagesType DamageType{};
  int32_t Damage = 0;
  float Weight = 0;
  int32_t Prenetrade = 1;
  float IntMult = 0;
  float AttackSize = 1;
  Ref<ItemData> Consume;  // ammunition or seed
  int32_t ConsumeNum = 1;
  std::vector<ObjectSpawnInstance> ObjectSpawn;
  bool OverlapSpawn = false;
  float ThrowForce = 0, AngularForce = 0;
  Vec3 Offset{0, 0.5f, 0};  // of muzzle and spawned things
  float SpawnRadius = 0;
  Ref<Object> FX, Shell;  // templates
  Sound ReloadSound;      // after each shot
  std::vector<Sound> UsingSound, DamageSound, Dryfire;

  // --- eaten or used
  int32_t HP = 0;
  float HPPercent = 0;
  float Food = 0, FoodPercent = 0;
  float Energy = 0, EnergyPercent = 0;
  float Infected = 0;  // eaten: change of infection; worn: protection
  int32_t TypePill = 0;
  std::string MessageUpward;
  float Buff_MoveSpeed = 0, Buff_MoveSpeed_Duration = 0;
  float Buff_AttackSpeed = 0, Buff_AttackSpeed_Duration = 0;
  float Buff_Damage = 0, Buff_Damage_Duration = 0;
  float Buff_Defend = 0, Buff_Defend_Duration = 0;
  float Buff_Sick = 0, Buff_Sick_Duration = 0;
  float Buff_Infect = 0, Buff_Infect_Duration = 0;

  // --- needed
  int32_t LevelRequired = 0, STRRequired = 0, AGIRequired = 0, INTRequired = 0;
  int32_t levelSkill = 1;  // of a skill item: the player's level

  Ref<Object> GetSpawnObjectIndicator(int form) const;
  Ref<Object> GetSpawnObject(int form) const;  // none for a form that isn't there
  void ApplyIDToObject(const std::string& itemKey) const;

  // The tooltip: a coloured line for each number that counts, and what the player lacks. The stack may be none.
  std::string GetModText(EquipType type, const ItemStack& collector);
  std::vector<std::string> GetModLine(EquipType type, const ItemStack& collector);
};
