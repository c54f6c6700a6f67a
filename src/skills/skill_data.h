#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/ref.h"
#include "engine/pictures/picture.h"

class ItemData;
class Object;
enum class DamagesType : uint16_t;

// Every number a skill can have. One list serves the fields, the data files and the sums.
// clang-format off
#define SKILLED_VALUES(X) \
  X(SkilledRangedDamage) X(SkilledRangedDamagePercent) X(SkilledDamage) X(SkilledDamagePercent) X(SkilledDefend) \
  X(SkilledDefendPercent) X(SkilledPushBack) X(SkilledHealth) X(SkilledHealthPercent) X(SkilledHealthRegen) \
  X(SkilledHealthRegenPercent) X(SkilledHeal) X(SkilledHealthMax) X(SkilledHealthMaxPercent) X(SkilledFood) \
  X(SkilledFoodPercent) X(SkilledFoodRegen) X(SkilledFoodRegenPercent) X(SkilledFoodMax) X(SkilledFoodMaxPercent) \
  X(SkilledEnergy) X(SkilledEnergyPercent) X(SkilledMoneyCost) X(SkilledMoneyCostPercent) X(SkilledEnergyCost) \
  X(SkilledCooldown) X(SkilledEnergyMax) X(SkilledEnergyMaxPercent) X(SkilledEnergyRegen) \
  X(SkilledEnergyRegenPercent) X(SkilledAtkSpeed) X(SkilledAtkSpeedPercent) X(SkilledMoveSpeed) \
  X(SkilledMoveSpeedPercent) X(SkilledCriticalDamage) X(SkilledCriticalChance) X(SkilledDamageBack) \
  X(SkilledDamageBackPercent) X(SkilledLifeSteal) X(SkilledLifeStealPercent) X(SkilledDoubleChance) \
  X(SkilledDoubleChanceMelee) X(SkilledDuration) X(SkilledInfected) X(SkilledPointPlus) X(SkilledRanged) \
  X(SkilledSlow) X(SkilledSlowPercent) X(SkilledStun) X(SkilledHitCount) X(SkilledDiscountPercent) \
  X(SkilledBestSellPercent) X(SkilledCostKilled) X(SkilledMoneyDamagePercent) X(SkilledCrashed) X(SkilledDamageAura) \
  X(SkilledDamageAuraPercent) X(SkilledFarmDayDiscount) X(SkilledPettingDayDiscount) X(SkilledSellFarmPercent) \
  X(SkilledRateToDouble) X(SkilledSpacePlus) X(SkillKnifeDamagePercent) X(SkillFoodCraftTimeDecreasePercent) \
  X(SkillFoodDifference) X(SkillSpawnFood) X(SkillFoodValueIncreasePercent) X(SkillknifeSpeed) X(SkillknifeDamage) \
  X(SkillEvasionChance) X(SkillFishingIncreasePercent) X(SkillSellFishPercent) X(SkillSellFishAnyPlacePercent) \
  X(SkillFishingJunkDecrease) X(SkillFisherManRaft) X(SkillRareFishPercent) X(SkillFreeFishOnRaft) \
  X(SkillGoldFishPercent) X(SkillDamageWithoutWeaponPercent) X(SkillATKSpeedWithoutWeaponPercent) X(SkillBlockRate) \
  X(SkilledReloadReduce) X(SkilledReloadMult) X(SkillSwordPercent) X(SkillShieldPercent) X(EQPower) X(EQDuration) \
  X(FlipValue) X(SkilledOwnUpgradeChance) X(SkilledDailyPlantMoney)
// clang-format on

// The numbers of one level of one skill, or the sum of many.
struct SkilledValuesData {
  bool IsEditing = false;
#define X(name) float name = 0;
  SKILLED_VALUES(X)
#undef X

  void Add(const SkilledValuesData& other);
};

// Data gives the five levels at once, each number as one for all or a list: { "SkilledDamage": [60, 120, 220, 360,
// 560], "SkilledRanged": 3 }. A list of whole records is read too.
template <>
struct ValueOf<std::vector<SkilledValuesData>> {
  static void read(std::vector<SkilledValuesData>& levels, const Data& data, Reading& reading);
};
template <>
struct ValueOf<std::optional<SkilledValuesData>> {
  static void read(std::optional<SkilledValuesData>& values, const Data& data, Reading& reading);
};

enum class SkillUsingType : int32_t {
  Passive = 0,
  PassivePercent = 1,
  Use = 2,
  UsePercent = 3,
  Buff = 4,
  BuffPercent = 5
};

struct SkillAction {
  bool IsEditing = false;
  std::vector<SkilledValuesData> LevelValues;  // the first for level 1
  SkillUsingType ActiveType = SkillUsingType::Passive;
};

// How one value reads on a skill's page.
struct SkillLine {
  enum class Forms { Number, Percent, Seconds, Times };
  std::string Value;          // the name of its field
  std::string English, Thai;  // without words it is hidden
  Forms Form = Forms::Number;
  float Plus = 0;   // what the rule adds to the value...
  float Usual = 1;  // ... and what that is compared with
};

// One skill of a job: the item that stands for it, its level, where and how it may be used.
class SkillData {
 public:
  std::string SkillName;  // for the log
  Ref<ItemData> Skill;    // its key is the skill's
  int32_t Level = 0;      // 0: not learned
  int32_t JobIndex = 0, ClassIndex = 1, SkillIndex = 0;
  SkillAction SkillActives;
  std::vector<SkillLine> Lines;                  // for values that mean something of their own here
  bool Aviarable = false, IsReadyToUse = false;  // set every frame...
  int32_t OpensAt = 0;                           // ... as is the job level that it needs

  bool IsActive = false;  // used by a press; else its values always count
  bool IsBuff = false;
  Ref<Object> SkillObj;  // template
  bool AtPlayerPosition = false, ChildToGround = false;
  Vec3 SpawnOffset;
  bool StartCooldown = true, LastUseCooldown = true;
  bool ShowIcon = false, HasBerserkEyes = false, IsWW = false, RefreshUpgraded = false;

  bool CanUseOnPause = true, CanPress = true, IsAnywhere = false, NeedSky = false, CanUseMultiple = true;
  bool NeedtoStandGround = false, AvairableOnRide = true;
  int32_t ItemTypeRequest = -1;  // equipment slot that must be filled
  DamagesType DT{}, NoDT{};      // of the weapon: needed, and refused

  bool CanRise() const { return Level < 5; }
  const SkilledValuesData* GetSkillValues() const;  // of the present level; none at level 0
  float GetCooldown() const;
  float GetEnergyCost() const;
  float GetHealthCost() const;
  float GetMoneyCost() const;
};

// A skill's buff in force.
struct SkilledBuff {
  std::shared_ptr<SkillData> SkillDatas;
  SkilledValuesData SkillValues;  // as they were when it was used
  bool IsRageEye = false;
  float TimeTmp = 0;  // its age in game seconds
};

enum class JobsName : int32_t {
  All = 0,
  Warrior = 1,
  Hunter = 2,
  Merchant = 3,
  Shaman = 4,
  Farmer = 5,
  Fisherman = 6,
  Boxer = 7,
  Chef = 8
};

struct JobName {
  std::string Name, NameEng, NameClass2, NameEngClass2;
  Picture JobIcon;
  int32_t JobIndex = 0;
};
