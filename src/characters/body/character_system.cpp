#include "characters/body/character_system.h"

#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "items/inventory/character_inventory.h"

ENUM(MoveType, Walk, Fly, Underground, Underwater, Ceiling)
ENUM(SpawningVFX, Fly, Ground, None)

DESCRIBE(CharacterSystem, DamageManager) {
  FIELDS(Status, animator, MovementType, MoveSpeed, MoveSpeedMax, CanRandomSpeedMove, CarryMoveSpeedMult, FlySpeedMult,
         MoveSpeedInWaterAdditive, PerformanceAdditive, JumpSpeed, StopWhenAction, MoveByRig, CanControlRig,
         ApplyGravityScale, FlyHeight, BlockXSize, BlockXPushingBack, FlipDelay, GoundLayer, GroundRay, GroundChecker,
         OffsetGroundChecker)
  FIELDS(Height, ScaleFacetor, Shadow, ScubaObj, BubbleEffect, Month, BubbleOffset, OptionOffset, SelfFXOffset,
         SpawnTypeVFX, showWarpFX, FootSteps, FootStepEffect, FootStepDelay, footsoundmax, FootStepsVolume,
         FootStepEffectLifeTime, ApplyFootStep, FootStepsEFOffset, TimeIdleSoundDelay)
  FIELDS(Damage, DamagePercent, MinimumDamage, DamageInfected, PureDamage, BaseCriticalMult, PushBackPower,
         AccuracyDevided, AttackRate, MeleeSize, MeleeSizeBase, ShootHeight, TargetTags, AttackType, ActionType,
         StandType, CanStun, CanNocking, ProjectileSpawner, AttackEffect, AttackEffectPosition, AtkEffectOffset,
         AtkEffectLifeTime, ScaleMult, FxFlip, IsSongKran, SongKranEffect, WateringWetFloor, SongKranSound,
         SnapIndDigicator)
  METHODS(SlowPassed, ApplySlow, ApplyPush, Stunned, OnDead, OnRespawn, GoIdle, StopAction, EndAction, DoAction,
          EatAction, Eating, DoFishing, PlayFootStepSound, ApplyFaceDirection, FlipDirectly, Flipping, Fliping)
}

void CharacterSystem::StartMy() {
  Inventory = Get<CharacterInventory>();
  DamageManager::StartMy();
}

void CharacterSystem::started() {
  InzDamage = Damage;
  AppliedBuff = false;
  moveSpeedSaved = MoveSpeed;
  moveSpeedMult = (CanRandomSpeedMove ? Chance::Real(MoveSpeed, MoveSpeedMax) : MoveSpeed) * Clock::kPhysicsStep;
  flyRandom_ = static_cast<float>(Chance::Whole(-1000, 1000));

  MyCollider = Get<Collider>();
  for (const Ref<Collider>& part : object().GetAllBelow<Collider>())
    if (MyCollider && MyCollider->IsTrigger && !part->IsTrigger) MyCollider = part;  // what it stands on
  if (!animator) animator = object().GetBelow<Animator>();
  riggidBody = Get<Body>();
  if (riggidBody && CanControlRig) riggidBody->Mass = std::clamp(riggidBody->Mass, 0.0f, 2.5f);
  theScaleTmp = object().Scale();
  object().SetScale(theScaleTmp * ScaleFacetor);
  moveToPositionRig = object().Position().xy();
  oldpos_ = olderPosition_ = object().Position();

  Show(Month, false);
  TimeDelayMax = Chance::Real(1, TimeIdleSoundDelay);
  if (IdleSoundLoop && !IdleSound.empty()) {
    if (!audioSource) audioSource = Get<SoundSource>();
    if (audioSource) {
      audioSource->Clip = Chance::Pick(IdleSound);
      audioSource->Loop = true;
      audioSource->Volume = IdleSoundVolume * Quorvel.SFXVolume;
      audioSource->Play();
    }
  }
  if (ApplyFootStep && Quorvel.SceneConfig) FootStepEffect = Quorvel.SceneConfig->FootStepFX;
  WarpFXPlay();
}

void CharacterSystem::WarpFXPlay() {
  if (SpawnTypeVFX != SpawningVFX::None) Quorvel.WarpingVFX(object(), SpawnTypeVFX == SpawningVFX::Fly);
}

void CharacterSystem::disabled() {
  if (speedBeforeStop_) ApplyMoveSpeed(*speedBeforeStop_);
  speedBeforeStop_.reset();
  if (!spawnedSlowFX_) return;
  Log::Info("Stop Slow FX");
  spawnedSlowFX_->DetachAndFade();
  spawnedSlowFX_ = {};
}

Object& CharacterSystem::carrier() const {
  Ref<Object> parent = object().Parent();
  return parent ? *parent : object();
}

// --- every frame

void CharacterSystem::frame() {
  BasedSTR = Status.STR;
  BasedAGI = Status.AGI;
  BasedINT = Status.INT;
  slowDown();
  workOutEvasion();
  if (timePuhsed > 0) timePuhsed -= Clock::FrameTime();
  if (stayStunned()) return;
  endSwing();
  turnToWay();
  Flip(FaceDir);
  DamageManager::frame();
}

void CharacterSystem::ApplySlow(SlowPackage& value) {
  speedMult = value.Value;
  timeSpeedMult = value.Duration;
  SlowFX = value.FX;
}

void CharacterSystem::slowDown() {
  if (timeSpeedMult > 0) {
    if (SlowFX && !spawnedSlowFX_) {
      Ref<Object> effect = SpawnEffect(SlowFX->object(), object().Position(), 0, object());
      if (effect) spawnedSlowFX_ = effect->Get<Particles>();
    }
    timeSpeedMult -= GameFrameTime();
    return;
  }
  speedMult = 1;
  if (spawnedSlowFX_) spawnedSlowFX_->Stop();
}

void CharacterSystem::workOutEvasion() {
  MissChanceAll = std::clamp(Quorvel.MaxStates > 0 ? Status.AGI / Quorvel.MaxStates : 0, 0.0f, 0.8f);
  if (Inventory) MissChanceAll += Inventory->InventoryMissChanceAll;
  if (Status.JobIndex == static_cast<int>(JobsName::Boxer)) MissChanceAll += 0.2f;
  DamageAdditive = Damage * PerformanceAdditive + static_cast<float>(Status.STR);

  auto attackers = static_cast<float>(Attacker.size());
  FleeRevert = attackers >= 2 ? attackers : 0;
  NowMissChanceAll = std::clamp(MissChanceAll / (std::max(attackers, 1.0f) * 0.55f), 0.0f, 0.99f);
}

void CharacterSystem::Stunned(float time) {
  Log::Info("Stun <color=yellow>", time, "</color>");
  if (NPCKey == "AEWWY") Log::Info("Stunned! ", CanStun);
  if (!CanStun) return;
  IsStuned = true;
  timeStunTmp_ = Clock::Now();
  DurationStuned = time;
}

bool CharacterSystem::stayStunned() {
  if (!IsStuned) return false;
  StopMoveAnimation();
  if (Clock::Now() > timeStunTmp_ + DurationStuned) IsStuned = false;
  return true;
}

// A swing whose clip never told its end is over two seconds after the button was let go.
void CharacterSystem::endSwing() {
  if (!attacking || IsAttacking) return;
  attackingTimeTmp_ += Clock::FrameTime();
  if (attackingTimeTmp_ < 2) return;
  attacking = false;
  attackingTimeTmp_ = 0;
}

float CharacterSystem::SnapMove(float val, float snapScale) {
  return snapScale != 0 ? static_cast<float>(Numbers::RoundEven(val / snapScale)) * snapScale : val;
}

// --- after every frame

void CharacterSystem::lateFrame() {
  IdleSoundPlay();
  if (Quorvel.SceneConfig) {
    if (riggidBody && ApplyGravityScale && MovementType != MoveType::Fly)
      riggidBody->SetGravityScale(Quorvel.SceneConfig->GravitiyScale);
    breatheUnderWater();
  }
  turnUpright();
}

void CharacterSystem::breatheUnderWater() {
  Show(ScubaObj, Quorvel.SceneConfig->IsUnderWater);
  if (!Quorvel.SceneConfig->IsUnderWater) return;
  bubbleDelayCount_ += Clock::FrameTime();
  if (bubbleDelayCount_ < 0.5f) return;
  bubbleDelayCount_ = 0;
  SpawnEffect(BubbleEffect, object().Position() + BubbleOffset, 3, object());
}

void CharacterSystem::turnUpright() {
  if (TimePreventFlip > 0) {
    TimePreventFlip -= Clock::FrameTime();
  } else if (riggidBody && object().Up().y < 0) {
    riggidBody->SetAngularVelocity(0);
    object().SetRotation(LerpAngle(object().Rotation(), 0, 0.2f));
  }
}

void CharacterSystem::IdleSoundPlay() {
  if (IdleSoundLoop) return;
  timeIdle_ += Clock::FrameTime();
  if (timeIdle_ < TimeDelayMax) return;
  PlayOneOf(IdleSound, object().Position(), IdleSoundVolume);
  timeIdle_ = 0;
  TimeDelayMax = Chance::Real(1, TimeIdleSoundDelay);
}

// --- poses

void CharacterSystem::GoIdle() {
  Show(Month, false);
  ActionType = -1;
  StandType = 0;
  if (!animator) return;
  animator->SetInt("ActionType", -2);
  animator->SetInt("StandType", StandType);
  animator->SetTrigger("Action");
  if (IsPlayer) animator->SetBool("Hitted", false);
}

void CharacterSystem::StopAction() {
  Show(Month, false);
  if (!animator) return;
  animator->Restart();
  animator->ResetTrigger("Action");
}

// The pictures look to the left, so whoever faces right is mirrored.
void CharacterSystem::Flip(int face) {
  if (animator && (animator->StateTag() == "pick" || flipAfterAttackDelay > 0)) return;
  if (face != 0)
    object().SetScale(Vec3(theScaleTmp.x * static_cast<float>(-face), theScaleTmp.y, theScaleTmp.z) * ScaleFacetor);
}

void CharacterSystem::Fliping(float face) {
  FaceDir = Numbers::ToInt(face);
  object().SetScale(Vec3(theScaleTmp.x * -face, theScaleTmp.y, theScaleTmp.z) * ScaleFacetor);
}

void CharacterSystem::Flipping(float face) {
  Vec3 scale = object().Scale();
  if (face != 0) object().SetScale({scale.x * face, scale.y, scale.z});
}

void CharacterSystem::FlipDirectly(int face) {
  FaceDir = face;
  moveDir = {};
}
