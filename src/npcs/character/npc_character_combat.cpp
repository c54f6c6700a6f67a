#include <limits>

#include "characters/looks/blood.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "items/definitions/item_types.h"
#include "items/inventory/character_inventory.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/player_quests_manager.h"

// How everybody who isn't the player strikes, takes hits and dies, and what that is worth.

namespace {
float fightClock() { return static_cast<float>(Clock::Now()); }

// What the player drinks from a wound, and the green number that tells of it.
void stealLife(const DamagePackage& dm) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!dm.CanLifeSteal || !player || !player->Inventory) return;
  if (player->HealthPoint >= player->HealthPointMax * (1 - player->Status.Infected) - 1) return;
  float gain = dm.Damage * player->Inventory->SkilledValue.SkilledLifeSteal;
  if (gain > 0) gain = std::max(gain, 1.0f);
  if (dm.Attacker == player && !dm.ByNPC) {
    gain += dm.Damage * player->Inventory->LifeSteal;
    player->HealthPoint += gain;
  }
  if (gain <= 0 || !dm.Attacker || !Quorvel.HasFX || !Quorvel.emotion) return;
  const Vec3 place = dm.Attacker->object().Position() + Vec3(Chance::Real(-1, 1), Chance::Real(-1, 1) + 2);
  Quorvel.emotion->SpawnPopUpText(Str("+", Numbers::ToInt(std::max(gain, 1.0f))), place, Colors::Green.WithAlpha(0.5f),
                                  false, false, 3);
}
}  // namespace

// --- striking

void NPCCharacter::Attack() {
  if (!IsAlive) return;
  if (fightClock() >= atkTimeTmp + AttackRate) {
    shout();
    Pose(ActionType);
    atkTimeTmp = fightClock();
  }
  CharacterSystem::Attack();
}

void NPCCharacter::shout() {
  if (!CanPlayAttackSound || AttackSound.empty() || fightClock() - timeTmpAtkSound < DelayAttackSound) return;
  if (HasWeaponSound) PlayOneOf(AttackSound, object().Position(), 1, 10);
  timeTmpAtkSound = fightClock();
}

void NPCCharacter::DoAction() {
  if (IsPicking || IsStuned) return;
  if (AttackType == DoActionType::Throw) shootCount = ShootCount;
  if (AttackType == DoActionType::MeleeAttack) MeleeAttack(-1);
}

void NPCCharacter::throwBurst() {
  if (shootCount <= 0) return;
  shootTimeTmp -= Clock::FrameTime();
  if (shootTimeTmp > 0) return;
  throwObject();
  --shootCount;
  shootTimeTmp = 0.07f;
}

void NPCCharacter::throwObject() {
  const Vec3 place = object().Position();
  const Ref<DamageManager> target =
      FindCloserFrontTarget(place + AttackOffset, true, std::numeric_limits<float>::max());
  if (target) {
    Projectile shot{.Owner = object(),
                    .Target = target,
                    .Force = ThrowForce,
                    .Offset = AttackOffset,
                    .Damage = std::make_shared<DamagePackage>(rollThrow(*target)),
                    .ProjectileObject = ObjectProjectile,
                    .Prenetrade = 1};
    for (int i = 0; i < NumProjectile; ++i) {
      ThrowObject(shot);
      if (ProjectileSpawner) SpawnEffect(MuzzleEffect, ProjectileSpawner->Position(), 3);
    }
  }
  PopShell();
}

DamagePackage NPCCharacter::rollThrow(DamageManager& target) {
  DamagePackage hit;
  const bool critical = Status.GetCritical();
  hit.Damage = critical ? Damage * BaseCriticalMult : Damage + DamageAdditive;
  hit.LevelDamage = critical ? 1 : 0;
  hit.DamagePercent = DamagePercent;
  hit.PureDamage = PureDamage;
  hit.MinimumDamage = MinimumDamage;
  hit.MinimumPriority = -1;
  hit.Type = DamageType;
  hit.Force = {object().Scale().x >= 0 ? -AttackForce : AttackForce, 0};
  hit.Team = Team;
  hit.FromPlayer = IsPlayer;
  hit.IsMissing = target.IsEvasion(this);
  hit.Attacker = this;
  return hit;
}

void NPCCharacter::PopShell() {
  SpawnEffect(ShellFX, object().Position() + ShellOffset * object().Scale().Normalized().x, 3);
}

// --- heavy creatures

void NPCCharacter::EqGround() {
  const Vec3 place = object().Position();
  if (std::abs(place.Length() - oldMagnitude) > 1) {
    const Ref<PlayerCharacter> player = Quorvel.Player();
    const float nearness = player ? 1 - Distance(place, player->object().Position()) / EQDistance : 0;
    if (nearness > 0) Quorvel.Eq(nearness * 0.5f, nearness * EQPower);
    PlayOneOf(EQSounds, place);
  }
  oldMagnitude = place.Length();
}

void NPCCharacter::EqAttack() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (player && Distance(object().Position(), player->object().Position()) <= 2) Quorvel.Eq(0.5f, EQPower);
  PlayOneOf(EQSounds, object().Position());
}

// --- being struck

// One hit may be meant for many, so what this one makes of it stays its own.
void NPCCharacter::ApplyDamage(DamagePackage& dm) {
  if (dm.Team == Team || Immortal) return;
  stealLife(dm);
  if (animator && dm.ActionAfterHit) {
    animator->ResetTrigger("Action");
    animator->SetTrigger("Hit");
  }
  DamagePackage own = dm;
  own.Force *= HitForceMult;
  own.Damage = std::max(own.Damage, 1.0f);
  if (HitPauseRate * 100 > static_cast<float>(Chance::Whole(0, 100))) atkTimeTmp = fightClock();
  CharacterSystem::ApplyDamage(own);
}

void NPCCharacter::RemoveHelm() {
  hideHelm = true;
  Show(Helm, false);
}

// --- the end

void NPCCharacter::OnDead() {
  if (!IsPet && Quorvel.gameData) Quorvel.gameData->VarMilitary += 1;
  if (LastHit && !(NPCKey == "ELP" && Quorvel.IsBossKilled())) rewardKiller();
  CharacterSystem::OnDead();
}

void NPCCharacter::rewardKiller() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && LastHit->Team == player->Team) LastHit = player;
  const Ref<PlayerCharacter> killer = LastHit->Get<PlayerCharacter>();
  if (!killer) return;
  killer->KilledMe(this);
  killer->ApplyEXP(EXPGive);
  killer->ApplyJobEXP(JobEXPGive);
  if (Quorvel.GameMode <= 0) return;
  const float bonus = Quorvel.GameMode > 1 && EXPGivePercent > 0 ? 0.005f : 0;
  if (bonus > 0) Log::Info("Bonus <color=yellow>+ 0.5%</color>");
  killer->ApplyEXPPercent(bonus + EXPGivePercent);
  killer->ApplyJobEXPPercent(bonus + JobEXPGivePercent);
}

void NPCCharacter::JustDead() {
  if (!IsAlive) return;
  CloseAll();
  Quorvel.ResetOptions();
  if (Quorvel.npcManger) Quorvel.npcManger->RemoveNPC(this);
  Dead(true);
  object().SendUpward("OnDead");
}

void NPCCharacter::KillForMeat() {
  if (Quorvel.HasBlood) Quorvel.AddFaceBlood(object(), {BloodColorSet, true, 10}, 3);
  JustDead();
}

void NPCCharacter::WarpThis() {
  if (!Quorvel.playerManager) return;
  LastHit = Quorvel.Player();
  object().SendUpward("OnDead");
}

// --- what it is wanted for

void NPCCharacter::ApplyBounty(Ref<Object> marker, float price) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || BountyAdded || IsPlayerTeam || Team == player->Team) return;
  priceBounty = price;
  btObj = SpawnEffect(marker, {});
  BountyAdded = true;
}

void NPCCharacter::Bounted() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory) return;
  Log::Info("Add bounty <color=yellow>", Numbers::ToInt(priceBounty), "g.</color>");
  const int32_t money = std::max(Numbers::ToInt(priceBounty), 1);
  player->Inventory->AddMoney(money);
  Quorvel.AddActionText(Str("+", money), Quorvel.MoneyIcon, NPCKey, 10, true);
  if (Quorvel.emotion)
    Quorvel.emotion->SpawnPopUpText(Str("+", money), object().Position() + Vec3(0, 0.2f), Colors::Yellow, false, true,
                                    5);
}

bool NPCCharacter::IsAimMe() const {
  const Ref<PlayerQuestsManager> quests = Quorvel.playerQuest;
  return quests && (quests->IsItemKeysNeeded(DropAddition) || Quorvel.ItemInShopNeeded(DropAddition) < 0 ||
                    quests->IsNPCNeeded(NPCKey));
}
