#include "characters/player/player_character.h"
#include "core/clock/game_world.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"

// How strong, fast and healthy the player is this frame: what it was born with and has learned, what it wears, what its
// skills add, and how it feels.

void PlayerCharacter::takeFromInventory() {
  RecentlyItem = Inventory->RecentlyItem;
  bool handsBusy = Status.RestLevel > 0 || IsSelling;
  if (handsBusy) {
    Inventory->HideWeapon();
    IsFishing = false;
  } else {
    Inventory->ShowWeapon();
  }

  ATKSpeedMult = Inventory->ATKSpeedMultFromItem;
  MoveSpeedMultFromItem = Inventory->MoveSpeedMultFromItem;
  if (float buff = Inventory->SkilledBuffTmpValue.SkilledMoveSpeedPercent; buff > 0) MoveSpeedMultFromItem *= buff;
  SickPrevent = Inventory->SickPreventFromItem;
  burnAround();
  cough();
  getWet();
  Inventory->Money = std::clamp(Inventory->Money, 0, MaxMoney);

  const ItemEquipData* mod = Inventory->EquipMod();
  if (Ref<ItemData> carried = Inventory->GetCarryItem(); mod && carried) {
    DamagedSound = mod->DamageSound;
    AttackSound = mod->UsingSound;
    EquipSound = carried->EquipSound;
  }
  MeleeSize = MeleeSizeBase + Inventory->EquipMeleeSize;
  ActionType = Inventory->EquipActionType;
  StandType = Inventory->EquipStandType;
  if (Clock::Now() - lastCombatTmp >= 5) {
    isCombat = IsWarStand;
    if (!isCombat && !IsFishing && !attacking) Inventory->ToIdle();
  }

  workOutSpeeds();
  workOutDamage();
  workOutDefence();
  workOutHealth();
  if (updateDelay > 3) capNeeds();
}

void PlayerCharacter::cough() {
  if (SoundOfSicks.empty() || Status.Infected <= 0) return;
  timeCounter += Clock::FrameTime();
  if (timeCounter < soundSickDelay) return;
  PlayOneOf(SoundOfSicks, object().Position());
  timeCounter = 0;
  soundSickDelay = Chance::Real(1, DelayMaxSickSound);
}

void PlayerCharacter::getWet() {
  if (Quorvel.world && Quorvel.world->RainsHere() && Quorvel.TimeScale > 0)
    Status.Infected += std::clamp(RainInfected - SickPrevent, 0.0f, 10.0f);
}

float PlayerCharacter::mood() const {
  return std::min(std::clamp(Happyness, HappynessMin, HappynessMax), std::max(HappynessPlusMax, 1.0f));
}

void PlayerCharacter::workOutSpeeds() {
  const SkilledValuesData& skills = Inventory->SkilledValue;
  float health = std::clamp(Status.Healthy * 0.5f, 0.1f, 1.0f);
  float agility = Status.AGIMax > 0 ? static_cast<float>(Status.AGI) / static_cast<float>(Status.AGIMax) : 0;

  // Practice goes beyond what agility can reach.
  const float practice = skills.SkilledAtkSpeed > 0 ? skills.SkilledAtkSpeed : 1;
  float attack = practice * ATKSpeedMult * (1 + health * 4 * agility * (AttackSpeedMultMax - 1));
  attack += std::max(skills.SkilledAtkSpeedPercent, 0.0f);
  AttackSpeedMultOverAll = mood() * (attack + Inventory->ATKSpeedMultFromItem);
  AttackSpeedMult = std::clamp(attack, 0.001f, AttackSpeedMultMax * practice);

  float move = 1 + health * 2 * agility;
  if (skills.SkilledMoveSpeed > 0)
    move += skills.SkilledMoveSpeed;
  else if (skills.SkilledMoveSpeedPercent > 0)
    move *= skills.SkilledMoveSpeedPercent;
  MoveSpeedMult = std::clamp(move, 1.0f, std::max(1.0f, skills.SkilledMoveSpeedPercent * MoveSpeedMultMax));
}

void PlayerCharacter::workOutDamage() {
  const SkilledValuesData &skills = Inventory->SkilledValue, &buffs = Inventory->SkilledBuffTmpValue;
  float own = Inventory->DamageAll + Status.GetDamageState();
  Damage = std::trunc(own) + std::trunc(skills.SkilledDamage) + std::trunc(buffs.SkilledDamage) +
           std::trunc(own * skills.SkilledDamagePercent) + std::trunc(own * buffs.SkilledDamagePercent);
  bool strikes = UnArm || (heldItem() && heldItem()->Mod.UseType == DoActionType::MeleeAttack);
  if (strikes) Damage += std::max(std::trunc(own * skills.SkillDamageWithoutWeaponPercent), 0.0f);
}

void PlayerCharacter::workOutDefence() {
  const SkilledValuesData &skills = Inventory->SkilledValue, &buffs = Inventory->SkilledBuffTmpValue;
  Inventory->BlockRateAdditive = Status.GetBlockingState() ? 0.5f : 0;
  float defence =
      std::trunc(Inventory->DefendAll + Status.GetDefendState() + skills.SkilledDefend + buffs.SkilledDefend);
  defence += std::trunc(skills.SkilledDefendPercent * defence);
  Defend = defence + std::trunc(buffs.SkilledDefendPercent * defence);
}

void PlayerCharacter::workOutHealth() {
  float own = std::trunc((static_cast<float>(Status.STR) * 0.5f + 20) * static_cast<float>(Status.Level + 1));
  HealthPointMax = std::trunc(Inventory->SkilledValue.SkilledHealthMaxPercent * own) + HealthPointMaxTmp +
                   std::trunc(Inventory->SkilledBuffTmpValue.SkilledHealthMax + own);
}

// Not in the first seconds: a loaded character is still being put together.
void PlayerCharacter::capNeeds() {
  const SkilledValuesData& skills = Inventory->SkilledValue;
  auto str = static_cast<float>(Status.STR), agi = static_cast<float>(Status.AGI),
       intel = static_cast<float>(Status.INT);
  HealthPoint = std::clamp(HealthPoint, 0.0f, std::max(HealthPointMax * (1 - Status.Infected), 0.0f));
  Status.FoodMax = (skills.SkilledFoodMax + Inventory->FoodMaxAll + intel + 2 * (str + agi) + 50) *
                   (1 + skills.SkilledFoodMaxPercent + Inventory->FoodMaxPercentAll);
  Status.EnergyMax = (10 * (agi + intel) + 31 * str) * (1 + skills.SkilledEnergyMaxPercent);
  if (IsAlive && Status.Infected > 0 && HealthPoint <= 0) HealthPoint = 1;  // sickness alone kills nobody

  IsDisabled = Status.Energy <= 0 && Status.UsedEnergy;
  if (!IsDisabled || tired) return;
  SitRest(true);
  tired = true;
}

void PlayerCharacter::workOutRealSpeed() {
  float happy = std::clamp(Happyness, HappynessMin, HappynessMax) + 0.03f;
  if (happy > 1) happy = std::min(happy, HappynessPlusMax);
  RealMoveSpeed =
      happy * MoveSpeedMult * (std::clamp(static_cast<float>(Status.AGI) * 0.015f, 0.0f, 2.0f) + MoveSpeedMultFromItem);
}
