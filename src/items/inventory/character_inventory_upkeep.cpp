#include <algorithm>
#include <cmath>

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "persistence/game_save.h"
#include "quests/achievements/achievement_system.h"
#include "skills/skill_manager.h"

DESCRIBE(CharacterInventory, Component) {
  FIELDS(OwnerNameText, OwnerNameTextEng, Appearance, AlienRing, AlienRingParent, AlienRingOffset, Buff_MoveSpeedFX,
         Buff_AttackSpeedFX, Buff_DamageFX, Buff_DefendFX, Skill_MoveSpeed, ForceSave, BerserkerEyes, IsGlobal, HairObj,
         KeySuffix, SelfSave, Money, SpaceLimitBase, DurableIncreasedMult, Items, BannedItems, StarterItem,
         AddStartItem, ItemEquipment, PriceMult, PriceSellMult, LimitedSell, AttackSpeedDefault, MoveSpeedDefault,
         ShowAction, UpdateEnabled, ShieldFX, ShieldSFX, WaterDipVFX, WaterDipOffset, WaterDipRate, timeUpdateDelayMax,
         DamageAuraEffect, MouthForChew)
  METHODS(Clear, PopOutAllItem, OnDestroyed, ApplyUID, PermaDeathing, OnEquiped, OnSpawned, ToUsing, ToIdle, HideWeapon,
          ShowWeapon, UnEquipAll, ReEquipItem, UseRecently, WillDropNotEquipped, PillBeforeSpace, ToSpace, OnHit,
          PerfectionCheck)
}

namespace {
// Nobody recovers the last points by themselves, nor what an infection has taken.
constexpr float kLastPoints = 10;
constexpr float kRisingTextSize = 3;
}  // namespace

void CharacterInventory::created() {
  character = Get<CharacterSystem>();
  lastestUpdateCount = updateCount;
  for (const ItemStack& stack : Items)
    if (stack) stack->Inventory = this;
}

void CharacterInventory::enabled() {
  newSpawnCountDown = 0;
  Run(rememberWeapon());
}

void CharacterInventory::started() {
  LifeSteal = 0;
  if (AddStartItem) ApplyStarterItem();
  ToIdle();
}

void CharacterInventory::frame() {
  if (SelfSave && !IsRestored && Quorvel.save) Quorvel.save->RestoreLateComer(*this);
  const float gameSeconds = GameFrameTime();
  shineAura();
  if (CooldownSpawnThingTmp > 0) CooldownSpawnThingTmp -= gameSeconds;
  placeRing();
  if (TimeRegenDelay > 0) TimeRegenDelay -= gameSeconds;
  runCooldowns();
  if (newSpawnCountDown <= timeUpdateDelayMax) newSpawnCountDown += Clock::FrameTime();
  updateBlocking();
  praiseRiches();
  ageBuffs();
  if (UpdateEnabled) UpdateEquip();
  sumPassiveSkills();
  regenerate();
}

// --- what shows

void CharacterInventory::shineAura() {
  if (!DamageAuraEffect) return;
  const float strength = SkilledValue.SkilledDamageAuraPercent;
  DamageAuraEffect->object().Show(strength > 0);
  DamageAuraEffect->Tint.a = strength / 0.05f;
}

void CharacterInventory::placeRing() {
  if (!AlienRing || !AlienRingParent) return;
  const Ref<ItemEquip> hat = GetItemEquipByType(EquipType::HeadEquip);
  const float height = hat ? hat->Item()->EquipedHeight : 1;
  AlienRing->SetParent({});
  AlienRing->SetRotation(AlienRingParent->Rotation());
  const Vec3 offset(-object().Scale().x * AlienRingOffset.x, height + AlienRingOffset.y, AlienRingOffset.z);
  AlienRing->SetPosition(AlienRingParent->Position() + offset);
}

void CharacterInventory::praiseRiches() {
  if (achSetted || Money < 1000000 || !isPlayers() || !Quorvel.Achievements) return;
  Achieve("ACHIEVEMENT_1_2");
  achSetted = true;
}

void CharacterInventory::PerfectionCheck() {
  Log::Info("<color=#00ff33>Perfection</color> items Check <color=yellow>x", Items.size(), "</color>");
  const bool passed = std::ranges::any_of(Items, [](const ItemStack& stack) {
    return stack && stack->Item && stack->Item->Mod.DamageType != DamagesType::Watering && stack->Data >= 10;
  });
  if (!passed) return;
  Log::Info("<color=yellow>Perfectionist</color> should be <color=#00ff33>passed!</color>");
  Achieve("ACHIEVEMENT_1_27");
}

// --- what runs down

// A skill takes its time, and stands still with the game; any other thing is ready again almost at once.
void CharacterInventory::runCooldowns() {
  for (const ItemStack& stack : Items) {
    if (!stack || !stack->Item || stack->CooldownInUse <= 0) continue;
    if (Quorvel.TimeScale > 0 || stack->Item->AlwaysCooldown) stack->CooldownInUse -= Clock::FrameTime();
    if (Quorvel.IsGod || stack->Item->Type != EquipType::Skill) stack->CooldownInUse -= 100 * Clock::FrameTime();
  }
}

void CharacterInventory::ageBuffs() {
  Show(BerserkerEyes, false);
  SkilledBuffTmpValue = {};
  for (SkilledBuff& buff : Buff) {
    if (!buff.SkillDatas) continue;
    Show(BerserkerEyes, buff.SkillDatas->HasBerserkEyes);
    if (const SkilledValuesData* values = buff.SkillDatas->GetSkillValues()) SkilledBuffTmpValue.Add(*values);
  }
  const auto isOver = [](const SkilledBuff& buff) { return buff.TimeTmp >= buff.SkillValues.SkilledDuration; };
  if (std::erase_if(Buff, isOver) > 0)
    if (Ref<PlayerCharacter> player = Quorvel.Player(); player && player->animator) player->animator->Speed = 1;
  for (SkilledBuff& buff : Buff) buff.TimeTmp += GameFrameTime();
}

// --- what skills give

void CharacterInventory::sumPassiveSkills() {
  ReloadReduced = 0;
  ReloadMult = 1;
  regeneration_ = {};
  if (!character || !character->IsAlive) return;
  SkilledValue = {};
  for (const ItemStack& stack : Items) {
    if (!stack || !stack->Item || stack->Item->Type != EquipType::Skill) continue;
    const std::shared_ptr<SkillData> skill = SkillManager::Find(stack->Item->ItemKey);
    const SkilledValuesData* values = skill ? skill->GetSkillValues() : nullptr;
    if (!values || skill->IsActive || !skill->Aviarable) continue;
    ReloadReduced += values->SkilledReloadReduce;
    if (values->SkilledReloadMult != 0) ReloadMult *= values->SkilledReloadMult;
    SkilledValue.Add(*values);
  }
  const SkilledValuesData& sum = SkilledValue;
  const CharacterStatus& status = character->Status;
  regeneration_.Health = sum.SkilledHealthRegen + sum.SkilledHealthRegenPercent * character->HealthPointMax;
  regeneration_.Energy = sum.SkilledEnergyRegen + sum.SkilledEnergyRegenPercent * status.EnergyMax;
  regeneration_.Food = sum.SkilledFoodRegen + sum.SkilledFoodRegenPercent * status.FoodMax;
  regeneration_.Infected = sum.SkilledHeal - sum.SkilledInfected;
}

void CharacterInventory::OnHit(DamagePackage&) { TimeRegenDelay = 1; }

bool CharacterInventory::hasRoomFor(regenType kind) const {
  const CharacterStatus& status = character->Status;
  const float infected = character->HealthPointMax * status.Infected;
  switch (kind) {
    case regenType::HP:
      return character->HealthPoint < character->HealthPointMax - infected - kLastPoints;
    case regenType::Energy:
      return status.Energy < status.EnergyMax - infected - kLastPoints;
    case regenType::Food:
      return status.Food < status.FoodMax - kLastPoints;
    default:
      return false;
  }
}

// Once a second: what skills and clothes have gathered is paid out in whole points.
void CharacterInventory::regenerate() {
  if (!character || Quorvel.TimeScale <= 0 || Clock::RealNow() - timeTmp < 1) return;
  timeTmp = Clock::RealNow();
  if (TimeRegenDelay > 0) return;

  CharacterStatus& status = character->Status;
  struct Bar {
    regenType kind;
    float &value, &gathered;
    float maximum, gain;
    Color color;
  } bars[] = {{regenType::HP, character->HealthPoint, hpRegenTmp, character->HealthPointMax, regeneration_.Health,
               Colors::Green},
              {regenType::Energy, status.Energy, energyRegenTmp, status.EnergyMax, regeneration_.Energy, Colors::White},
              {regenType::Food, status.Food, foodRegenTmp, status.FoodMax, regeneration_.Food, Colors::Yellow}};

  // The numbers rise in turns, one a second.
  std::vector<regenType> rising;
  for (const Bar& bar : bars)
    if (bar.gain > 0 && hasRoomFor(bar.kind)) rising.push_back(bar.kind);
  const size_t turn = static_cast<size_t>(showIndex);
  const regenType shown = turn < rising.size() ? rising[turn] : regenType::None;
  showIndex = turn + 1 < rising.size() ? showIndex + 1 : 0;

  for (Bar& bar : bars) {
    if (!hasRoomFor(bar.kind)) continue;
    bar.gathered += bar.gain;
    if (bar.gathered < 1) continue;
    const float points = std::trunc(bar.gathered);
    bar.value += points;
    bar.gathered = 0;
    if (shown == bar.kind && bar.value < 0.9f * bar.maximum) showGain(points, bar.color, bar.kind != regenType::HP);
  }
  status.Infected -= regeneration_.Infected;
}

void CharacterInventory::showGain(float points, Color color, bool aside) {
  if (!Quorvel.HasFX || !Quorvel.emotion) return;
  const Vec3 place = object().Position() + Vec3(aside ? Chance::Real(-0.2f, 0.2f) : 0, 2);
  Quorvel.emotion->SpawnPopUpText(Str("+", static_cast<int>(points)), place, color, false, false, kRisingTextSize);
}
