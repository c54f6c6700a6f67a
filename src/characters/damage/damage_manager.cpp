#include "characters/damage/damage_manager.h"

#include "characters/looks/blood.h"
#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/physics/body.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"

FLAGS(DamagesType, None, Chop, Dig, Break, Projectile, Slash, Stab, Hand, Watering, Magic, Any)

RECORD(DamagePackage) {
  FIELDS(RealDead, Infected, Damage, DamagePercent, MinimumDamage, FromPlayer, ByNPC, Type, Force, Size, LevelDamage,
         Team, CriticalDamage, ActionAfterHit, CanCounter, PureDamage, CanLifeSteal, Remover, IsAura)
}

DESCRIBE(DamageManager, Component) {
  FIELDS(Name, NameENG, NPCKey, UID, SceneUID, SceneStay, Path, ID, Form, Level, Priority, Team, IsPlayer, IsPlayerTeam,
         Icon, ImageBigIcon)
  FIELDS(HealthPoint, HealthPointMax, HealthPointMaxTmp, Defend, Immortal, OnlyPlayerCanHit, DestroyType,
         DestroyCritical, EnergyUse, IsPushable)
  FIELDS(AIIgnore, IsWildWalked, TankChance, StackDamage, StackDamagePercent)
  FIELDS(HitedSound, DeadSound, IdleSound, EquipSound, AttackSound, DamagedSound, PickedUpSound, IdleSoundLoop,
         IdleSoundVolume)
  FIELDS(FXHit, FXAftrerHit, FXAfterPoint, FXOffset, HUDOffset, HPbarOffset, OffsetCharacter, FXAfterDelay, HasBlood,
         HasFaceBlood, IsBlood, BloodType, BloodColorSet, BloodMask)
  FIELDS(DeadReplace, Helm, LevelMaxObj, BodyPart, ForceDead, DeadOffset, DeadLifeTime, KeepScale, DeadToGround,
         DestroyAfterDead, CanHideAfterDead, ArrowCanStick)
  METHODS(ApplyUID, ApplyDamage, OnHit, SetLock, MustShowCombo, MustShowComboStart, OneHitKill, JustDead, CloseAll)
  METHOD(Dead)
}

namespace {
constexpr float kComboTime = 3, kStackTime = 3;

bool shootsInCombos(const PlayerCharacter& player) {
  if (!player.Inventory) return false;
  const SkilledValuesData &skills = player.Inventory->SkilledValue, &buffs = player.Inventory->SkilledBuffTmpValue;
  if (skills.SkilledDoubleChance + buffs.SkilledDoubleChance == 0) return false;
  Ref<ItemEquip> held = player.Inventory->GetPrimaryEquip();
  Ref<ItemData> item = held ? held->Item() : nullptr;
  return item && item->Mod.DamageType == DamagesType::Projectile;
}
}  // namespace

void DamageManager::created() {
  if (!FXHit && Quorvel.gameData) FXHit = Quorvel.gameData->FX_Hitted;
  StartMy();
}

void DamageManager::StartMy() {
  HitedByNPC = false;
  IsAlive = true;
  if (!BloodMask) BloodMask = object().GetBelow<BloodMaskLevel>();
}

// --- a hit

void DamageManager::ApplyDamage(DamagePackage& dm) {
  if (Quorvel.TimeScale < 1) return;
  Ref<PlayerCharacter> player = Quorvel.Player();
  if (player && dm.Attacker == player && shootsInCombos(*player)) {
    Log::Info("Show <color=#ff00ff>Combo!</color>");
    enableShowCombo = true;
  }
  if (dm.Attacker) {
    if (dm.Attacker->TargetHitted == this) dm.Attacker->StackingDamage();
    dm.Attacker->TargetHitted = this;
  }
  if (dm.IsMissing) return showMiss(dm);

  HitedByNPC = dm.ByNPC;
  CurrentAttacker = dm.Attacker;
  splashFace(dm);
  if (ignores(dm)) return;
  if (player && dm.Attacker && dm.Attacker->UnArm) player->SoundBareHanded();
  if (dm.Remover) HealthPoint = 0;
  if (Covers(DestroyType, dm.Type)) takeHit(dm);
  OnHPChange();
}

void DamageManager::showMiss(const DamagePackage& dm) {
  Log::Info("Apply Damage <color=red>Miss</color>");
  PopWord("Miss", object().Position() + Vec3(0, 2), dm.FromPlayer ? Colors::Red : Colors::White, 6);
}

void DamageManager::splashFace(const DamagePackage& dm) {
  if (!dm.IsAura && HasFaceBlood) Quorvel.AddFaceBlood(object(), {BloodColorSet, IsBlood, 10}, 3);
}

bool DamageManager::ignores(const DamagePackage& dm) const {
  if (OnlyPlayerCanHit && (dm.ByNPC || !dm.Attacker || dm.Attacker != Quorvel.Player())) return true;
  if (dm.Attacker && dm.Attacker->Team == Team) return true;
  const bool isStillDark = IsPlayer && Quorvel.IsLoadingScene;
  return !IsAlive || !Quorvel.IsPlayerLoaded() || isStillDark;
}

Ref<Object> DamageManager::Ride() const {
  const Ref<Object> ride = object().Parent();
  return ride && ride->HasTag("Player") ? ride : nullptr;
}

// How much health it costs. What the hit grew to is written back, for those who answer it.
float DamageManager::dealt(DamagePackage& dm) const {
  float share = Quorvel.GameMode > 0 ? dm.DamagePercent * HealthPointMax : 0;
  if (DestroyCritical != DamagesType::None && Covers(DestroyCritical, dm.Type) && dm.CriticalDamage > 0)
    dm.Damage = dm.CriticalDamage * (share + dm.Damage);
  dm.Damage += share;

  float most = dm.Damage + (dm.Attacker ? dm.Attacker->StackedDamage : 0);
  float damage = std::max(Chance::Real(most / 1.5f, most), 1.0f);
  if (dm.PureDamage) return damage;
  if (Defend > dm.Damage) return std::max(std::min(dm.MinimumDamage, dm.MinimumDamage / (Defend / 200)), 1.0f);
  return std::max(damage - Defend, 1.0f);
}

void DamageManager::takeHit(DamagePackage& dm) {
  float damage = dealt(dm);
  if (!Immortal) {
    HealthPoint -= damage;
    countForCombo(damage);
  }
  LastHit = dm.Attacker;
  if (dm.ActionAfterHit) showHit(dm, damage);
}

void DamageManager::countForCombo(float damage) {
  cooldownAfterHit = kComboTime;
  HitCount += 1;
  HitStackeds += damage;
  if (comboText) comboText->UpdateText(Facade::ToMoneyFormat(Numbers::ToInt(HitStackeds)), kComboTime);
}

void DamageManager::showHit(DamagePackage& dm, float damage) {
  if (Ref<Body> body = Get<Body>(); body && IsPushable && !IsLocked) body->Push(dm.Force.xy());

  Ref<PlayerCharacter> player = Quorvel.Player();
  bool byPlayer = player && dm.Attacker == player;
  if (byPlayer && Quorvel.HUD) Quorvel.HUD->SetHPTargetBar(this);
  showNumber(dm, damage, player && player->Team == Team);

  if (Ref<Object> effect = SpawnEffect(FXHit, object().Position() + FXOffset, 1))
    effect->SendUpward("ApplyColor", BloodColorSet);
  Run(fxAfterDelay());
  PlayOneOf(HitedSound, object().Position(), 1, byPlayer ? 0 : 1);
  object().SendUpward("OnHit", Argument::Record(dm));
}

void DamageManager::showNumber(const DamagePackage& dm, float damage, bool ownTeam) {
  bool critical = dm.LevelDamage >= 1;
  Ref<PlayerCharacter> player = Quorvel.Player();
  if (critical && player && Distance(player->object().Position(), object().Position()) <= 2) Quorvel.Eq(0.5f, 5);
  if (!Quorvel.emotion) return;

  std::string text = Str(Numbers::ToInt(damage));
  Vec3 place = object().Position();
  if (!critical)
    Quorvel.emotion->SpawnDamageText(text, place + FXOffset, object(), ownTeam ? Colors::Red : Colors::White,
                                     BloodColorSet, BloodType, HasBlood);
  else if (IsPlayer)
    Quorvel.emotion->SpawnCreatureCriticalDamageText(text, place, 1, BloodColorSet, BloodType, false);
  else
    Quorvel.emotion->SpawnCriticalDamageText(text, place + FXOffset, dm.LevelDamage, BloodColorSet, BloodType,
                                             HasBlood);
}

Routine DamageManager::fxAfterDelay() {
  if (!FXAftrerHit || !FXAfterPoint) co_return;
  co_await Seconds(FXAfterDelay);
  if (FXAfterPoint) SpawnEffect(FXAftrerHit, FXAfterPoint->Position(), 1);
}

// --- dodging, repeated hits, combos

bool DamageManager::IsEvasion(Ref<CharacterSystem> attacker) {
  bool surprised = TimeAttackingMe <= 0;
  TimeAttackingMe = 2;
  if (BasedAGI >= 30 && surprised && Chance::Whole(0, 101) < 70) {
    Log::Info("<color=#00ff33>First</color> Evasion!!!");
    return true;
  }
  if (attacker && !Ext::Has(Attacker, attacker)) Attacker.push_back(attacker);
  if (IsRested) return false;
  float clever = attacker && Quorvel.MaxStates > 0 ? attacker->Status.INT / Quorvel.MaxStates * 100 : 0;
  return Chance::Whole(0, 99) + clever < NowMissChanceAll * 100;
}

void DamageManager::StackingDamage() {
  if (IsPlayerTeam || !(StackDamage || Quorvel.GameMode >= 2)) return;
  stacking = true;
  timeTmpResetDamage = kStackTime;
  StackedDamage += InzDamage * StackDamagePercent;
}

void DamageManager::MustShowComboStart() {
  HitCount = 5;
  enableShowCombo = true;
}

void DamageManager::showComboWhenDue() {
  if (enableShowCombo && HitCount > 3) ShowCombo();
}

void DamageManager::ShowCombo() {
  if (comboText) return;
  if (Quorvel.HasFX && Quorvel.emotion) {
    comboText = Quorvel.emotion->SpawnPopUpTextFXTextUp(Facade::ToMoneyFormat(Numbers::ToInt(HitStackeds)),
                                                        object().Position() + Vec3(0, 1), Color(0.831f, 0.173f, 0),
                                                        false, true, 10, 0, 0.2f);
    if (comboText) {
      comboText->ParrentObject = object();
      comboText->Offset = {0, 1, 0};
    }
  }
  HitStackeds = 0;
  HitCount = 0;
}

// --- every frame

void DamageManager::frame() {
  forgetFight();
  UpdateDamage();
}

void DamageManager::forgetFight() {
  float time = GameFrameTime();
  if (!Attacker.empty()) {
    if (TimeAttackingMe <= 0)
      Attacker.clear();
    else
      TimeAttackingMe -= time;
  }
  showComboWhenDue();
  if (HitCount > 0) {
    if (cooldownAfterHit <= 0)
      HitCount = 0;
    else
      cooldownAfterHit -= time;
  }
  if (!stacking) return;
  if (timeTmpResetDamage <= 0) {
    StackedDamage = 0;
    stacking = false;
  } else {
    timeTmpResetDamage -= Clock::RealFrameTime();
  }
}

void DamageManager::UpdateDamage() {
  if (HealthPoint != healthPointTmp) {
    OnHPChange();
    healthPointTmp = HealthPoint;
  }
  if (HealthPoint <= 0) IsAlive = false;
}

void DamageManager::SetLock(bool locked) {
  IsLocked = locked;
  Ref<Body> body = Get<Body>();
  if (!body) return;
  if (locked) body->SetVelocity({});
  body->SetKind(locked ? BodyKind::Static : BodyKind::Dynamic);
}

void DamageManager::ResetWW() {
  if (!IsWildWalked) return;
  IsWildWalked = false;
  Log::Info("<color=red>Reset</color> WW");
}

void DamageManager::SetupDamageHud() {
  if (Quorvel.emotion) Quorvel.emotion->SetupDamageHUD(this);
}
