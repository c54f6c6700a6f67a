#pragma once
#include <optional>
#include <string>
#include <vector>

#include "characters/damage/damage_manager.h"
#include "characters/status/character_status.h"

class Animator;
class Body;
class CharacterInventory;
class Collider;
class SoundSource;

enum class MoveType { Walk, Fly, Underground, Underwater, Ceiling };
enum class SpawningVFX { Fly, Ground, None };
enum class DoActionType;  // items/definitions/item_equip_data.h

// Everybody who moves and acts: the player, people, animals, monsters. A driver (the player's input or a creature's
// brain) tells the wanted direction each frame, the physics step carries it out.
class CharacterSystem : public DamageManager {
 public:
  CharacterStatus Status;
  Ref<CharacterInventory> Inventory;
  Ref<Animator> animator;
  Ref<Body> riggidBody;
  Ref<Collider> MyCollider;
  Ref<SoundSource> audioSource;

  // --- moving
  MoveType MovementType = MoveType::Walk;
  float MoveSpeed = 2, MoveSpeedMax = 3;
  bool CanRandomSpeedMove = false;  // somewhere between the two
  float moveSpeedMult = 0;          // MoveSpeed for one physics step
  float moveSpeedSaved = 0;
  float CarryMoveSpeedMult = 1, FlySpeedMult = 1.3f, MoveSpeedInWaterAdditive = 0;
  float PerformanceAdditive = 0;  // share added to speed and damage
  float ReduceSpeed = 1;          // for some steps, by what it walks through
  float JumpSpeed = 300;
  bool StopWhenAction = true, IsDisabled = false, IsSelling = false, IsUnderWater = false;
  bool MoveByRig = false, CanControlRig = true, ApplyGravityScale = true;
  float FlyHeight = 5, BlockXSize = 2, BlockXPushingBack = 1;
  Vec2 moveDir, moveToPositionRig, groundPosition;
  int FaceDir = 0, DesireDirection = 0;  // 1 right, -1 left
  float FlipDelay = 0, TimePreventFlip = 0;
  bool IsMoved = false, IsGround = false;
  Vec3 Direction;
  float ActualSpeed = 0;
  std::vector<int> GoundLayer{kGroundLayer};
  float GroundRay = 3;
  bool GroundChecker = true;
  Vec2 OffsetGroundChecker;
  float timePuhsed = 0;  // seconds during which it can't choose its way
  float speedMult = 1, timeSpeedMult = 0;
  Ref<Particles> SlowFX;

  // --- its body and what shows around it
  float Height = 0, ScaleFacetor = 1;
  Vec3 theScaleTmp{1, 1, 1};
  Ref<Object> Shadow, ScubaObj, BubbleEffect;
  Ref<Object> Month;  // the open mouth, while it attacks
  Vec3 BubbleOffset, OptionOffset{0, -0.5f, 0}, SelfFXOffset;
  SpawningVFX SpawnTypeVFX = SpawningVFX::Ground;
  bool showWarpFX = true;
  std::vector<Sound> FootSteps;
  Ref<Object> FootStepEffect;
  float FootStepDelay = 1, footsoundmax = 0.5f, FootStepsVolume = 0.5f, FootStepEffectLifeTime = 2;
  bool ApplyFootStep = false;  // takes the place's dust
  Vec3 FootStepsEFOffset{0, 1, 0};
  float TimeIdleSoundDelay = 10, TimeDelayMax = 10;

  // --- fighting
  float Damage = 0, DamagePercent = 0, DamageAdditive = 0, MinimumDamage = 1, DamageInfected = 0;
  bool PureDamage = false;
  float BaseCriticalMult = 1.75f, PushBackPower = 30, AccuracyDevided = 30;
  float AttackRate = 0.5f;
  Vec2 MeleeSize{2, 2}, MeleeSizeBase{2, 2};
  float ShootHeight = 10;  // how far above or below it sees targets
  std::vector<std::string> TargetTags;
  DoActionType AttackType{}, MainUsingType{};  // MeleeAttack
  int ActionType = 0, StandType = 0;           // the animator's numbers for what is held
  bool IsAttacking = false;                    // the button is held
  bool attacking = false;                      // a swing is on its way
  bool IsPicking = false, CanStun = true, CanNocking = true, AppliedBuff = false;
  float TimeAttackDelay = 0, AttackDelayRate = 0;  // when it last swung, and seconds between the last two swings
  float SickPrevent = 0;
  Ref<DamageManager> TargetHitted;
  Ref<Object> ProjectileSpawner;
  Ref<Object> AttackEffect, AttackEffectPosition;
  Vec3 AtkEffectOffset;
  float AtkEffectLifeTime = 3, ScaleMult = 1, FxFlip = 1;

  // --- the festival's water fights
  bool IsSongKran = false;
  Ref<Object> SongKranEffect, WateringWetFloor;
  std::vector<Sound> SongKranSound;

  // --- the mark on the ground where the next thing goes
  Ref<Object> SnapIndDigicator, SnappedDigSpawned;

  void StartMy() override;
  void WarpFXPlay();

  virtual void Move(Vec2 dir);
  virtual void Jump();
  bool IsGrounded();
  void StopMove();
  void StopMove(float seconds);
  void ApplyMoveSpeed(float speed);
  void ResumeMoveSpeed();
  void StopMoveAnimation();
  void SlowPassed(float val) { ReduceSpeed = val; }
  void ApplySlow(SlowPackage& value);
  void ApplyPush(float time) { timePuhsed = time; }
  void Stunned(float time);
  void GoIdle();
  void StopAction();
  virtual void PopBike();
  void GetOff();  // whatever carried it: on its own feet, upright and at rest
  float MoveMagnitude() const;
  // To the nearest step of a grid; halves go to the even one.
  static float SnapMove(float val, float snapScale);

  virtual void Flip(int face);
  void Fliping(float face);
  void Flipping(float face);
  void FlipDirectly(int face);
  void ApplyFaceDirection(int face) { FaceDir = face; }
  void PlayFootStepSound();
  void IdleSoundPlay();

  virtual void Attack();
  virtual void UnAttack();
  bool MeleeAttack(int minpriority);
  virtual bool ApplyAttack(DamagePackage& dp, Ref<Object> target);
  void SetTimeAttackDelay();
  void OnHit(DamagePackage& dm) override;
  virtual void OnDead();
  virtual void OnRespawn() {}
  virtual void ThrowObject(Projectile& projectile);
  virtual bool Pickup();
  virtual void DoFishing() {}
  virtual void Eating() {}
  virtual void DoAction() {}
  virtual void EatAction() {}
  virtual void EndAction() {}

  Ref<DamageManager> FindCloserFrontTarget(Vec3 muzzlePos, bool findFront, float maxDistance);
  Ref<DamageManager> FindCloserFrontTargetDirection(Vec3 muzzlePos, float startDistance);  // where it wants to go
  bool IsEnemiesAround(float startDistance) const;
  Vec3 GetTargetPosition() const;
  bool IsInTargetTag(std::string_view tag) const;
  // The nearest T in a box in front of it, or none.
  template <class T>
  Ref<T> Interactive(Vec2 size) {
    for (const Ref<Object>& found : inFront(size))
      if (Ref<T> component = found->template Get<T>()) return component;
    return {};
  }

  void started() override;
  void disabled() override;
  void physicsStep() override;
  void frame() override;
  void lateFrame() override;

  // The object that carries it: the vehicle while it rides, else its own.
  Object& carrier() const;

 protected:
  Ref<DamageManager> DmM;  // whom it hit last

  // The multiplier of a critical hit: what skills give, else its own.
  float criticalMult() const;
  virtual void turnToWay() {}  // whoever thinks turns itself

 private:
  // --- character_system_moving.cpp
  Routine stopMoveDelay();
  void hearSteps();
  void moveWithBody(Vec2 dir);
  void standStunned();
  void countPhysicsSteps();
  void walk();
  float besideWalls(float x) const, beforeWalls(float x) const;
  void followGround(Vec3& place);
  void layShadow(const struct RayHit& ground);

  // --- character_system.cpp
  void slowDown();
  void workOutEvasion();
  bool stayStunned();
  void endSwing();
  void breatheUnderWater();
  void turnUpright();

  // --- character_system_actions.cpp
  void openMouth();
  void showSwing();
  bool splash(float ahead);
  std::vector<Ref<Object>> reached(float ahead) const;
  bool canStrike(const Object& target) const;
  DamagePackage rollHit(int minpriority);
  void hitBack(const DamagePackage& dm);
  void counter(float amount, const Ref<CharacterSystem>& attacker);

  // --- character_system_targets.cpp
  std::vector<Ref<Object>> inFront(Vec2 size) const;  // nearest first

  Vec3 oldpos_, olderPosition_;
  float footsound_ = 0, timeIdle_ = 0, bubbleDelayCount_ = 0, flyRandom_ = 0, delayAttack_ = 0;
  int backSpeed_ = 0;
  float monthShowCount_ = 0;
  double timeStunTmp_ = 0, stopUntil_ = 0;
  std::optional<float> speedBeforeStop_;
  float attackingTimeTmp_ = 0, unAttackTmp_ = 0;
  bool landed_ = false;
  Ref<Particles> spawnedSlowFX_;
  Ref<Object> oldTarget_;
};
