#include <algorithm>
#include <cmath>

#include "characters/looks/player_appearance.h"
#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/numbers.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/inventory/players_belongings.h"
#include "persistence/game/character_manager.h"

void CharacterInventory::UpdateEquip() {
  static_cast<EquipmentTotals&>(*this) = {};
  SpaceLimited = SpaceLimitBase;
  numberStacks();
  showHair();

  float carry = 1;
  bool ring = false;
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && slot->Item()) addWorn(*slot, ring, carry);
  Show(AlienRing, ring);
  if (character) character->CarryMoveSpeedMult = carry;

  InventoryMissChanceAll = std::clamp(InventoryMissChanceAll + SkilledValue.SkillEvasionChance, 0.0f, 1.0f);
  if (const CharacterStatus* player = Played::Status())
    DamageAll += IntelligentMultAll * static_cast<float>(player->INT);
  SpaceLimited += SkilledValue.SkilledSpacePlus;
  addSkillsToHeld();
  DamageAll += DamageAdditive;
  DefendAll += DefendAdditive;
  hideInTheWild();
  addSpeeds();
  FullSpaceLimited = SpaceLimited;
  regenerateByEquipment();
}

void CharacterInventory::numberStacks() {
  for (size_t i = 0; i < Items.size(); ++i) {
    ItemCollector& stack = *Items[i];
    stack.SlotID = static_cast<int32_t>(i);
    if (!stack.Item) continue;
    SpaceUsed += stack.Item->SpaceUsed * static_cast<float>(stack.Num);
    stack.IsVisible = true;
    stack.Inventory = this;
    stack.FreezeMult = DurableIncreasedMult;
  }
}

// The fifth slot is the head: a hat may bring hair of its own, else the owner's shows.
void CharacterInventory::showHair() {
  constexpr size_t kHead = 4;
  if (!HairObj || ItemEquipment.size() <= kHead || !ItemEquipment[kHead]) return;
  const ItemEquip& head = *ItemEquipment[kHead];
  const Ref<ItemData> hat = head.Item();
  if (hat && hat->Mod.Hair)
    HairObj->Image = hat->Mod.Hair;
  else if (hat || (!head.Part.empty() && head.Part[0] && !head.Part[0]->Image))
    showOwnHair();
}

void CharacterInventory::showOwnHair() {
  if (!Appearance || !Quorvel.character) return;
  const std::vector<Picture>& hairs = Quorvel.character->Hairs;
  if (Appearance->Hair >= 0 && Appearance->Hair < static_cast<int>(hairs.size()))
    HairObj->Image = hairs[static_cast<size_t>(Appearance->Hair)];
}

void CharacterInventory::addWorn(ItemEquip& slot, bool& ring, float& carry) {
  ItemCollector& stack = *slot.Collector;
  const ItemData& item = *stack.Item;
  const ItemEquipData& mod = item.Mod;
  stack.IsVisible = false;
  if (slot.EquipType == EquipType::PrimaryHandEquip && item.WeightCarryEffect)
    carry = 0.7f * (1 - Ratio(stack.Data, item.DataMax)) + 0.7f;
  if (carry < 1 && character && character->IsMoved) dipWater();
  ring = ring || item.HasRing;

  FoodCraftSpeed += mod.FoodCraftSpeed;
  HealthPointRegenAll += mod.HealthPointRegen;
  EnergyRegenAll += mod.EnergyRegen;
  FoodRegenAll += mod.FoodRegen;
  HealthPointRegenPercentAll += mod.HealthPointRegenPercent;
  EnergyRegenPercentAll += mod.EnergyRegenPercent;
  FoodRegenPercentAll += mod.FoodRegenPercent;
  FoodMaxAll += mod.FoodMax;
  FoodMaxPercentAll += mod.FoodMaxPercent;
  CamoflagAll += mod.Camo;
  DamageBackFromItem += mod.DamageBack;
  NockBackFromItem += mod.NockBack;
  MoneyGainAll += mod.MoneyGain;
  IntelligentMultAll += mod.IntMult;
  InventoryMissChanceAll += mod.MissChance;
  LightVolumeAll += item.LightVolume;
  Prenetrade += mod.Prenetrade;
  LifeSteal += mod.LifeSteal;
  Option += mod.Option;
  SpaceLimited += mod.SpacePlus;
  DamageAll += static_cast<float>(mod.Damage + Facade::DamagePlus(slot.Collector, false));

  // Wear only shows in the defence once half of the durability is gone.
  const float durability = stack.GetDurability() > 0.5f ? 1 : stack.GetDurability();
  DefendAll += std::ceil(durability * static_cast<float>(mod.Defend)) +
               static_cast<float>(Facade::DefendPlus(slot.Collector, false));
  if (SkilledValue.SkillShieldPercent != 0 && Quorvel.IsShield(item.ItemKey))
    DefendAll = std::trunc(DefendAll * (1 + SkilledValue.SkillShieldPercent));

  if (!slot.Primary) return;
  EquipDoActionType = mod.UseType;
  EquipMeleeSize = {mod.AttackSize, 1};
  EquipActionType = mod.ActionType;
  EquipStandType = mod.StandType;
  AmmoNow = Numbers::ToInt(stack.Rounds());
  EquipNum = stack.Num;
}

void CharacterInventory::addSkillsToHeld() {
  const Ref<ItemData> held = GetCarryItem();
  if (!held) return;
  const float damage = static_cast<float>(held->Mod.Damage);
  if (held->Mod.DamageType == DamagesType::Projectile) {
    for (const SkilledValuesData* skill : {&SkilledValue, &SkilledBuffTmpValue})
      DamageAll += skill->SkilledRangedDamage + std::trunc(skill->SkilledRangedDamagePercent * damage);
    Prenetrade += held->Mod.Prenetrade;
  }
  if (Facade::IsKnife(held->ItemKey))
    DamageAll = std::trunc(DamageAll * (1 + SkilledValue.SkillKnifeDamagePercent)) + SkilledValue.SkillknifeDamage;
  if (SkilledValue.SkillSwordPercent != 0 && Facade::IsSword(held->ItemKey))
    DamageAll = std::trunc(DamageAll * (1 + SkilledValue.SkillSwordPercent));
}

// While the player's camouflage works, creatures overlook the player and all who are around.
void CharacterInventory::hideInTheWild() {
  const Ref<CharacterInventory> player = Played::Inventory();
  if (!character) return;
  const bool byClothes =
      player && player->CamoflagAll > 0 && player->CamoflagAll * 100 > static_cast<float>(Chance::Whole(0, 101));
  const bool bySkill = player && std::ranges::any_of(player->Buff, [](const SkilledBuff& buff) {
                         return buff.SkillDatas && buff.SkillDatas->IsWW;
                       });
  if (byClothes)
    character->IsWildWalked = true;
  else if (!bySkill)
    character->IsWildWalked = false;
}

void CharacterInventory::addSpeeds() {
  float move = MoveSpeedDefault, attack = AttackSpeedDefault, sick = 0, infected = 0;
  for (const Ref<ItemEquip>& slot : ItemEquipment) {
    if (!slot || !slot->Item()) continue;
    const ItemEquipData& mod = slot->Item()->Mod;
    if (!mod.OnlyNight || IsNight()) {
      move += mod.MoveSpeed;
      attack += mod.AtkSpeed;
    }
    sick += mod.SickPrevent;
    infected += mod.Infected;
  }
  MoveSpeedMultFromItem = (MoveSpeedAdditive > 0 ? MoveSpeedAdditive : 1) * std::clamp(move, 0.5f, 10.0f);
  ATKSpeedMultFromItem = (AttackSpeedAdditive > 0 ? AttackSpeedAdditive : 1) * std::clamp(attack, 0.5f, 10.0f);
  SickPreventFromItem = std::clamp(sick, 0.0f, 10.0f) + SickPreventAdditive;
  InfectedPreventFromItem = infected + InfectPreventAdditive;
}

// What clothes give gathers only while the next tick would pay it out; else the first hit would be healed at once.
void CharacterInventory::regenerateByEquipment() {
  if (Quorvel.TimeScale <= 0) return;
  if (timePerSecCount < 1 || TimeRegenDelay > 0) {
    timePerSecCount += GameFrameTime();
    return;
  }
  if (!character || !character->IsAlive) return;
  timePerSecCount = 0;
  const CharacterStatus& status = character->Status;
  if (hasRoomFor(regenType::HP))
    hpRegenTmp += HealthPointRegenAll + character->HealthPointMax * HealthPointRegenPercentAll;
  if (hasRoomFor(regenType::Food)) foodRegenTmp += FoodRegenAll + status.FoodMax * FoodRegenPercentAll;
  if (hasRoomFor(regenType::Energy)) energyRegenTmp += EnergyRegenAll + status.EnergyMax * EnergyRegenPercentAll;
}

// --- a full can drips

void CharacterInventory::spawnWater() { SpawnEffect(WaterDipVFX, object().Position() + WaterDipOffset, 3); }

void CharacterInventory::dipWater() {
  if (!WaterDipVFX) return;
  if (waterDipTimeTmp < WaterDipRate) {
    waterDipTimeTmp += Clock::FrameTime();
    return;
  }
  spawnWater();
  waterDipTimeTmp = 0;
}

// --- blocking

void CharacterInventory::updateBlocking() {
  float sum = SkilledValue.SkillBlockRate;
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && slot->Item()) sum += std::max(0.0f, slot->Item()->Mod.BlockRate);
  const bool isWarrior = character && character->Status.JobIndex == static_cast<int>(JobsName::Warrior);
  BlockRateAll = std::clamp(sum, 0.0f, isWarrior ? 0.65f : 0.5f);
}

bool CharacterInventory::IsBlocking() {
  return (BlockRateAll + BlockRateAdditive) * 100 > static_cast<float>(Chance::Whole(0, 101));
}

void CharacterInventory::Blocking() {
  const Vec3 place = object().Position();
  if (Quorvel.HasFX) SpawnEffect(ShieldFX, place + Vec3(Chance::Real(-1, 0.99f), 1 + Chance::Real(-1.2f, 1.19f)), 3);
  PlayOneOf(ShieldSFX, place, 10);
}
