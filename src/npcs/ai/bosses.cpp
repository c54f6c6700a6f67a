#include "npcs/ai/bosses.h"

#include "characters/damage/damage_on_hit.h"
#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/drawing/sprite.h"
#include "engine/time/clock.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/ai/boss_killed.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(AlienBigBoss, Component) {
  FIELDS(Eye1, Eye2, Offset, WaveSpeed, Size, FireBall, Armor, ArmorSFX, attackBack)
  METHODS(OnHit)
}
DESCRIBE(BossSpawner, Component) { FIELDS(Boss, FX, SpawnTime, SpawnPoint, FXSpawnPoint, Teleport, AlienSpawner) }
DESCRIBE(BossDeadControl, Component) { FIELDS(BossObj) }
DESCRIBE(DisableIfKilled, Component) {
  FIELDS(NPCKey, OnUpdate, Enable)
  METHODS(CheckKilled)
}
DESCRIBE(ElephantControlAfterBossKilled, Component) {
  FIELDS(NPCBase, Ai, Glove, EyeNormal, EyeAngry, IdleSoundAfter, IdleSoundDelayAfter, ClamSpeed)
}

namespace {
constexpr const char* kMetBoss = "MAB";

bool hasFallen(std::string_view key) { return Quorvel.playerQuest && Quorvel.playerQuest->IsKilled(key); }
}  // namespace

// --- the chief

void AlienBigBoss::enabled() {
  positionOffset = object().Position();
  for (float degrees : {-45.0f, -15.0f, 15.0f, 45.0f}) {
    const Ref<Object> fire = SpawnEffect(FireBall, positionOffset + Vec2(0, 3).Turned(-degrees));
    if (!fire) continue;
    if (const Ref<DamageOnHit> heat = fire->Get<DamageOnHit>()) heat->OwnerCharacter = Get<CharacterSystem>();
    fires.push_back(fire);
  }
}

void AlienBigBoss::disabled() {
  for (const Ref<Object>& fire : std::exchange(fires, {}))
    if (fire) fire->Destroy();
  armorTmp = 0;
}

void AlienBigBoss::frame() {
  raiseArmorByChance();
  if (Armor) wearArmor();
  watchPlayer();
  hover();
}

void AlienBigBoss::raiseArmorByChance() {
  if (Chance::Whole(0, 1000) > 9 || attackBack) return;
  attackBack = true;
  armorTmp = 0;
  PlayOneOf({ArmorSFX}, object().Position(), 1, 0);
}

void AlienBigBoss::wearArmor() {
  Armor->Tint = Lerp(Armor->Tint, attackBack ? Colors::White : Colors::Clear, 0.1f);
  if (!attackBack) return;
  armorTmp += GameFrameTime();
  if (armorTmp < 3) return;
  attackBack = false;
  armorTmp = 0;
}

void AlienBigBoss::watchPlayer() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !Eye1 || !Eye2) return;
  for (const Ref<Object>& eye : {Eye1, Eye2}) {
    const float aim = (player->object().Position() - eye->Position()).xy().Angle() + Offset;
    eye->SetRotation(LerpAngle(eye->Rotation(), aim, 0.2f));
  }
}

void AlienBigBoss::hover() {
  const auto phase = static_cast<float>(std::fmod(Clock::Now() * WaveSpeed, 4 * kPi));
  object().SetPosition(positionOffset + Vec3(2 * std::cos(phase / 2), std::sin(phase)) * Size);
}

void AlienBigBoss::OnHit(DamagePackage& dm) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!attackBack || !player || dm.Attacker != player) return;
  DamagePackage back;
  back.Damage = std::trunc(dm.Damage / 2);
  back.Attacker = Get<CharacterSystem>();
  player->object().SendUpward("ApplyDamage", Argument::Record(back));
  Log::Info("Player <color=yellow>Hit!!!</color>");
}

// --- his coming and his end

void BossSpawner::frame() {
  if (hasFallen("ABBOSS")) {
    Show(AlienSpawner, false);
    Show(Teleport);
    return;
  }
  if (boss) return;
  if ((timeTmp >= SpawnTime && Quorvel.IsPlayable) || HasHappened(kMetBoss)) {
    timeTmp = 0;
    spawn();
    Show(Teleport);
  } else {
    timeTmp += GameFrameTime();
  }
}

void BossSpawner::spawn() {
  const Vec3 flash = FXSpawnPoint ? FXSpawnPoint->Position() : object().Position();
  SpawnEffect(FX, flash, 3);
  boss = Object::Copy(Boss, SpawnPoint ? SpawnPoint->Position() : flash, 0);
  if (Quorvel.playerManager) Quorvel.playerManager->SetEvented(kMetBoss);
}

void BossDeadControl::frame() {
  if (Quorvel.BossKill && hasFallen(Quorvel.BossKill->KeyBoss)) return;
  if (Quorvel.playerManager) Quorvel.playerManager->RemoveEvented("BOSSKILLED");
  Show(BossObj);
}

void DisableIfKilled::CheckKilled() {
  if (hasFallen(NPCKey)) object().Show(Enable);
}

void DisableIfKilled::frame() {
  if (OnUpdate) CheckKilled();
}

// --- the elephants

void ElephantControlAfterBossKilled::created() {
  if (!Ai) Ai = object().Root()->Get<AIController>();
}

void ElephantControlAfterBossKilled::frame() {
  const bool calm = Quorvel.IsBossKilled();
  Show(EyeNormal, calm);
  Show(EyeAngry, !calm);
  Show(Glove, !calm);
  if (calm) calmDown();
  if (!Quorvel.BossKilled || !Ai) return;
  Ai->ApplyNoTarget();
  Ai->AttackFirst = false;
}

void ElephantControlAfterBossKilled::calmDown() {
  if (NPCBase) {
    if (NPCBase->animator) NPCBase->animator->SetBool("Calm", true);
    NPCBase->FootStepEffect = {};
    NPCBase->moveSpeedSaved = ClamSpeed;
    NPCBase->IdleSound = IdleSoundAfter;
    NPCBase->TimeIdleSoundDelay = IdleSoundDelayAfter;
  }
  if (!std::exchange(applyNoTarget, true)) object().SendUpward("ApplyNoTarget");
}
