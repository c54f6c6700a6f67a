#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/trajectory.h"
#include "npcs/character/npc_character.h"
#include "world/effects/followers.h"
#include "world/interaction/interactive_trigger.h"
#include "world/vehicles/bike.h"

// What the player does with the thing in its hand. A press starts the animation; the animation calls AttackNow when the
// blow falls and EndAction when it is over.

namespace {
constexpr float kAnyDistance = std::numeric_limits<float>::infinity();
constexpr float kMagicEnergy = 30, kMagicRange = 30;
constexpr float kWear = -0.3f;  // of the held thing, for each use
}  // namespace

// --- the press

void PlayerCharacter::Attack() {
  Quorvel.IsPlayerAction = true;
  attackDelayTmp = 0.2f;
  flipAfterAttackDelay = 0.1f;
  if (Quorvel.TimeScale < 1 || !canUseOnRide()) return;
  if (object().Parent()) object().SendUpward("RiderAttack");
  if (!IsAlive || !IsEnabled() || IsDisabled || Status.RestLevel > 0 || IsSelling || attacking) return;
  if (Inventory && Inventory->EquipDoActionType == DoActionType::Throw && !aims()) return;
  if (!animator || (animator->IsInTransition() && !IsDriving) || IsReloading) return;

  // A press that comes too early starts no swing, but it may still have the luck of a quick second action, once.
  bool swings = !Inventory || startSwing();
  if (Inventory && (swings || !rolledWhileWaiting_)) rollDoubleAction();
  rolledWhileWaiting_ = !swings;
  attacking = swings;
  CharacterSystem::Attack();
}

void PlayerCharacter::UnAttack() {
  if (IsAttacking && Input && !object().Parent()) Input->SetAxis({-0.1f * object().Scale().x, 1});
  CharacterSystem::UnAttack();
}

void PlayerCharacter::SoundBareHanded() {
  AttackSound = MeleeAttackSoundFx;
  DamagedSound = MeleeHitSoundFx;
}

bool PlayerCharacter::HasFreeHand() const {
  const Ref<ItemData> held = heldItem();
  return !object().Parent() || (held && held->Mod.CanUseOnRide && (!myRide || myRide->CanAction));
}

bool PlayerCharacter::canUseOnRide() const {
  if (HasFreeHand()) return true;
  if (const Ref<ItemData> held = heldItem()) Notice("Unusable on Ride", "ใช้ไม่ได้ตอนขับขี่", held->Icon, "unuseonride");
  return false;
}

Vec3 PlayerCharacter::muzzle(const ItemEquipData& held) const { return carrier().Position() + held.Offset; }

// Shooting needs somebody in front and a loaded weapon; a dry click reloads it.
bool PlayerCharacter::aims() {
  const ItemEquipData* held = Inventory ? Inventory->EquipMod() : nullptr;
  if (!held) return false;
  bool loaded = Inventory->AmmoNow >= held->ConsumeNum;
  if (!FindCloserFrontTarget(muzzle(*held), true, kAnyDistance)) {
    if (!loaded) Reload();
    return false;
  }
  if (loaded || held->ConsumeNum <= 0) return true;
  if (Clock::Now() - timePressTmp > 0.05) PlayOneOf(held->Dryfire, object().Position());
  timePressTmp = Clock::Now();
  if (timeShootReload <= 0) timeShootReload = AttackRate / std::max(Inventory->ATKSpeedMultFromItem, 0.01f);
  Reload();
  return false;
}

bool PlayerCharacter::startSwing() {
  if (!ObjectHavesting) MainUsingType = Inventory->EquipDoActionType;  // a press that comes too early spoils no harvest
  bringsMaterials_ = false;
  const SkilledValuesData &skills = Inventory->SkilledValue, &buffs = Inventory->SkilledBuffTmpValue;
  float skill = std::max(skills.SkilledAtkSpeedPercent, 0.0f) + std::max(buffs.SkilledAtkSpeedPercent, 0.0f) +
                std::max(skills.SkillATKSpeedWithoutWeaponPercent, 0.0f);
  auto job = static_cast<JobsName>(Status.JobIndex);
  float least = job == JobsName::All ? 1.5f : job == JobsName::Boxer ? 2 : 1.8f;
  float speed = mood() * Inventory->ATKSpeedMultFromItem * std::max(skill, least) * AttackSpeedMult;
  if (speed <= 0 || Clock::Now() - atkTimeTmp < AttackRate / speed) return false;

  MainUsingType = Inventory->EquipDoActionType;
  atkTimeTmp = Clock::Now();
  if (CurrentInteractiveObject) {
    CurrentInteractiveObject->DoInteractive(this);
    return false;
  }
  doActive = false;
  animator->Speed = std::clamp(speed * 0.5f, 0.5f, 5.0f);
  animator->SetInt("ActionType", ActionType);
  animator->SetInt("StandType", StandType);
  animator->SetBool("Combat", true);
  animator->SetTrigger("Action");
  lastCombatTmp = Clock::Now();
  isCombat = true;
  Inventory->ToUsing();
  return true;
}

// With luck the thing in the hand acts at once, besides the blow of the swing.
void PlayerCharacter::rollDoubleAction() {
  const SkilledValuesData &skills = Inventory->SkilledValue, &buffs = Inventory->SkilledBuffTmpValue;
  Ref<ItemData> held = heldItem();
  std::vector<float> chances;
  if (held && held->Mod.UseType == DoActionType::Throw)
    chances = {buffs.SkilledDoubleChance, skills.SkilledDoubleChance};
  if (!held || held->Mod.UseType == DoActionType::MeleeAttack || held->Mod.DamageType == DamagesType::Dig)
    chances.insert(chances.end(), {buffs.SkilledDoubleChanceMelee, skills.SkilledDoubleChanceMelee});

  for (const float& chance : chances) {
    if (chance == 0 || chance * 100 <= static_cast<float>(Chance::Whole(0, 99))) continue;
    if (held && held->Mod.UseType == DoActionType::Throw && &chance == &chances.front()) Log::Info("x2 ranged");
    DoAction();
    PopWord("X2", object().Position() + Vec3(0, 2), Colors::Yellow, 7);
    return;
  }
}

// --- the blow

void PlayerCharacter::AttackNow() {
  if (doActive) return;
  DoAction();
  doActive = true;
}

void PlayerCharacter::EndAction() {
  Show(KnifeHavest, false);
  attacking = doActive = IsPicking = false;
  if (animator) {
    animator->Speed = 1;
    animator->ResetTrigger("Action");
  }
  CharacterSystem::EndAction();
}

void PlayerCharacter::DoAction() {
  if (IsDisabled || Status.RestLevel > 0 || IsSelling) return;
  if (CurrentInteractiveObject) {
    CurrentInteractiveObject->OnInteractive(this);
    return;
  }
  switch (MainUsingType) {
    case DoActionType::MeleeAttack:
      if (!MeleeAttack(-1)) break;
      if (TargetHitted && !TargetHitted->IsPlayerTeam) Status.GainSTR(0.1f);
      if (Inventory) Inventory->DrainHanddleTool(kWear);
      break;
    case DoActionType::Throw:
      SetTimeAttackDelay();
      Status.UseEnergy(0.1f);
      throwObject();
      if (Inventory) Inventory->DrainHanddleTool(kWear);
      break;
    case DoActionType::DigGround:
      SetTimeAttackDelay();
      if (Inventory) Inventory->DrainHanddleTool(kWear);
      dig();
      break;
    case DoActionType::Plant:
      sow();
      Status.UseEnergy(1);
      break;
    case DoActionType::Watering:
      water();
      break;
    case DoActionType::Spawner:
    case DoActionType::Building:
    case DoActionType::Put:
    case DoActionType::BuildingHome:
      placeHeld();
      break;
    case DoActionType::Havest:
      harvest();
      break;
    case DoActionType::Pickup:
      Pickup();
      break;
    case DoActionType::Magic:
      MagicAttack();
      break;
    default:
      break;
  }
  CharacterSystem::DoAction();
}

void PlayerCharacter::harvest() {
  Status.UseEnergy(0.1f);
  if (!ObjectHavesting) return;
  Ref<Object> target = ObjectHavesting;
  ObjectHavesting = {};
  Log::Info("Havesting <color=yellow>", target->Name(), "</color>");
  target->Send("Havesting", object());
}

void PlayerCharacter::throwObject() {
  const ItemStack weapon = Inventory ? Inventory->GetPrimaryEquipCollector() : nullptr;
  const Ref<ItemData> item = heldItem();  // the last of its stack is gone when it flies
  if (!item || !Trajectory::CanUseEquip(Inventory.get())) return;
  const ItemEquipData* held = &item->Mod;
  Vec3 place = object().Position();
  float mirrored = object().Scale().x;
  float side = object().Parent() ? -carrier().Scale().x : mirrored >= 0 ? -1.0f : 1.0f;
  Ref<DamageManager> target = FindCloserFrontTarget(muzzle(*held), true, kAnyDistance);
  ResetWW();

  if (held->FX) {
    if (Ref<Object> flash = SpawnEffect(held->FX, place + Vec3(2 * side, 1), 1))
      flash->SetScale({mirrored, flash->Scale().y, flash->Scale().z});
    if (Quorvel.HasFX) SpawnEffect(held->Shell, place + Vec3(-0.5f * mirrored, 0.5f), 3);
    PlayOneOf({held->ReloadSound}, place);
  }

  auto hit = std::make_shared<DamagePackage>();
  hit->Attacker = this;
  hit->FromPlayer = true;
  hit->Team = Team;
  hit->Item = weapon;
  hit->MinimumDamage = 1;
  hit->Damage = std::ceil(Status.GetCompleteDamage(Damage));
  hit->Type = held->DamageType;
  hit->Force = {side * Status.AttackForce, 0, 0};
  hit->MinimumPriority = -1;
  hit->IsMissing = target && target->IsEvasion(this);

  const SkilledValuesData &skills = Inventory->SkilledValue, &buffs = Inventory->SkilledBuffTmpValue;
  Status.SkilledCriticalPlus = skills.SkilledCriticalChance + buffs.SkilledCriticalChance;
  if (Status.GetCritical()) {
    hit->CriticalDamage = criticalMult();
    hit->LevelDamage = 1;
    hit->Damage *= hit->CriticalDamage;
  }

  Projectile thrown;
  thrown.Owner = carrier();
  thrown.Target = target;
  thrown.Force = held->ThrowForce;
  thrown.Offset = held->Offset;
  thrown.Damage = hit;
  thrown.ProjectileObject = held->GetSpawnObject(0);
  thrown.Prenetrade = Inventory->Prenetrade;
  thrown.levelDamage = hit->LevelDamage;
  ThrowObject(thrown);
}

void PlayerCharacter::MagicAttack() {
  if (Status.Energy <= kMagicEnergy) {
    Notice("Energy Not Enough!", "กำลังไม่พอ", GameIcon(&GameData::EnergyIcon), "magiccost");
    Quorvel.PlayErrorSound();
    return;
  }
  const Vec3 here = object().Position();
  const Ref<Object> target =
      Targets::Enemies().Within(kMagicRange, here).InFrontOf(carrier()).Nearest(here, Targets::OnTie::Last);
  if (!target) return;

  Status.Energy -= kMagicEnergy;
  if (MagicEffect) Log::Info("Magic Launch!");
  Vec3 from = object().Position() + Vec3(-2 * object().Scale().x, 1);
  const Ref<DamageManager> struck = target->Get<DamageManager>();
  if (Ref<Object> sparks = SpawnEffect(MagicEffect, from); sparks && sparks->Get<MagicTrail>())
    sparks->Get<MagicTrail>()->ApplyTarget(target, struck ? struck->OffsetCharacter : Vec3{});

  DamagePackage hit;
  hit.Attacker = this;
  hit.Type = DamagesType::Projectile;
  hit.Damage = Damage;
  if (Status.GetCritical()) {
    hit.LevelDamage = 1;
    hit.Damage *= BaseCriticalMult;
  }
  Vec3 place = target->Position();
  target->SendUpward("ApplyDamage", Argument::Record(hit));
  PlayOneOf(MagicSFX, place);
}

// --- the burning air around some fighters, once a second

void PlayerCharacter::burnAround() {
  if (Clock::Now() - timeTmpAurra <= 1) return;
  timeTmpAurra = Clock::Now();
  const SkilledValuesData& skills = Inventory->SkilledValue;
  if (Quorvel.TimeScale <= 0 || (skills.SkilledDamageAura <= 0 && skills.SkilledDamageAuraPercent <= 0)) return;

  for (const Ref<Object>& enemy : Find::Tagged("Enemy")) {
    Ref<NPCCharacter> npc = enemy->Get<NPCCharacter>();
    if (!npc || !npc->CanTakeAura || Distance(enemy->Position(), object().Position()) > skills.SkilledRanged) continue;
    if (skills.SkilledDamageAura > 0) burn(*npc, skills.SkilledDamageAura);
    if (skills.SkilledDamageAuraPercent <= 0 || (npc->NPCKey == "ELP" && !Quorvel.IsBossKilled())) continue;
    burn(*npc, skills.SkilledDamageAuraPercent * npc->HealthPointMax);
    SpawnEffect(AuraDamageObject, enemy->Position(), 2, enemy);
  }
}

void PlayerCharacter::burn(NPCCharacter& npc, float damage) {
  DamagePackage hit;
  hit.Attacker = this;
  hit.Damage = std::trunc(damage);
  hit.ActionAfterHit = hit.CanCounter = false;
  hit.IsAura = true;
  npc.ApplyDamage(hit);
}

// --- reloading, and changing what is in the hand

void PlayerCharacter::Reload() {
  attacking = false;
  ItemStack held = Inventory ? Inventory->GetPrimaryEquipCollector() : nullptr;
  if (IsReloading || !held || !held->Item) return;
  const ItemData& gun = *held->Item;
  if (!gun.Mod.Consume || gun.IsOwnAmmunition() || held->Ammo >= gun.AmmoMax) return;
  if (Inventory->GetItemNumber(gun.Mod.Consume) < 1) return;
  IsReloading = true;
  timeReloadTmp = std::max((gun.ReloadTime - Inventory->ReloadReduced) * Inventory->ReloadMult * ReloadSpeed, 0.1f);
  if (animator) animator->SetBool("Reloading", true);
  PlayOneOf({gun.ReloadSound}, object().Position());
}

void PlayerCharacter::Reloaded() {
  if (Inventory) {
    Inventory->Reloaded();
    Inventory->PopClip();
  }
  StopReloading();
}

void PlayerCharacter::StopReloading() {
  IsReloading = false;
  if (animator) animator->SetBool("Reloading", false);
}

void PlayerCharacter::OnEquiped() {
  StopReloading();
  attacking = false;
  MainUsingType = Inventory ? Inventory->EquipDoActionType : DoActionType::MeleeAttack;
  lastCombatTmp = Clock::Now();
  if (Inventory) Inventory->ToUsing();  // it goes onto the back when nobody uses it
  if (Inventory && Inventory->EquipMod()) SnapScale = 1;
}

void PlayerCharacter::UseRecentlyItem() {
  if (Quorvel.IsPlayerLoaded() && MoveSpeedBuff == 0 && Inventory) Inventory->UseRecently();
}

void PlayerCharacter::DoSkill(int type) {
  attacking = false;
  lastCombatTmp = Clock::Now();
  if (Inventory) Inventory->ToUsing();  // it goes onto the back when nobody uses it
  if (!animator) return;
  animator->SetInt("ActionType", type < 0 ? ActionType : type);
  animator->SetTrigger("Action");
}

void PlayerCharacter::BoxingHand(bool isLent) {
  for (const Ref<Sprite>& hand : BoxingHands)
    if (hand) hand->object().Show(isLent);
}

void PlayerCharacter::startDriving() {
  attacking = false;
  atkTimeTmp = 0;
}
