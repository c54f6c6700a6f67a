#pragma once
#include <string>
#include <vector>

#include "characters/damage/damage_package.h"
#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

class BloodMaskLevel;
class FXTextUp;
class GUIHPTarget;

// Everything that can be hurt: characters, plants, rocks, houses, the training dummy. It takes hits, keeps what a fight
// needs to remember for some seconds, and carries out death and return.
class DamageManager : public Component {
 public:
  // --- who it is
  std::string Name, NameENG;  // Thai and English
  std::string NPCKey;         // its kind, "TIGER"
  std::string UID, SceneUID, SceneStay;
  std::string Path;
  int ID = 0, Form = 0, Level = 1, Priority = 1;
  int Team = 0;  // hits from the same team do nothing
  bool IsPlayer = false, IsPlayerTeam = false;
  Picture Icon, ImageBigIcon;

  // --- health and what can harm it
  float HealthPoint = 100, HealthPointMax = 100, HealthPointMaxTmp = 0;
  float Defend = 0;
  bool IsAlive = true, Immortal = false, OnlyPlayerCanHit = false;
  DamagesType DestroyType = DamagesType::Any;       // kinds of hit that hurt it
  DamagesType DestroyCritical = DamagesType::None;  // kinds that hurt it by the hit's critical factor
  float EnergyUse = 1;                              // share of the energy a swing at it costs
  bool IsPushable = false, IsLocked = false;
  bool IsStuned = false;
  float DurationStuned = 1;
  bool IsRested = false;  // resting: it does not evade
  int BasedSTR = 0, BasedAGI = 0, BasedINT = 0;

  // --- how it fights
  bool AIIgnore = false, IsWildWalked = false;  // creatures don't see it; its own attack ends the second
  bool UnArm = false;                           // its last swing was with bare hands
  float TankChance = 0.5f;
  std::vector<Ref<CharacterSystem>> Attacker;  // who attacked it just now; many at once are harder to evade
  float TimeAttackingMe = 0, FleeRevert = 0;
  float MissChanceAll = 0, NowMissChanceAll = 0;
  bool StackDamage = false;  // repeated hits on one target grow stronger
  float StackedDamage = 0, StackDamagePercent = 0.3f, InzDamage = 0;
  float flipAfterAttackDelay = 0;
  Ref<CharacterSystem> LastHit;          // who gets the credit for a kill
  Ref<CharacterSystem> CurrentAttacker;  // whose hit came last
  bool HitedByNPC = false;

  // --- how a hit looks and sounds
  float HitStackeds = 0;
  int HitCount = 0;
  std::vector<Sound> HitedSound, DeadSound, IdleSound, EquipSound, AttackSound, DamagedSound, PickedUpSound;
  bool IdleSoundLoop = false;
  float IdleSoundVolume = 1;
  Ref<Object> FXHit, FXAftrerHit, FXAfterPoint;
  Vec3 FXOffset, HUDOffset{0, 1, 0}, HPbarOffset, OffsetCharacter;
  float FXAfterDelay = 0.2f;
  Ref<GUIHPTarget> HPBar;
  bool HasBlood = false, HasFaceBlood = true, IsBlood = true;
  int BloodType = 0;
  Color BloodColorSet{1, 0, 0, 1};
  Ref<BloodMaskLevel> BloodMask;

  // --- what is left of it
  Ref<Object> DeadReplace, Helm, LevelMaxObj, BodyPart;
  Vec2 ForceDead;
  Vec3 DeadOffset;
  float DeadLifeTime = 3;
  bool KeepScale = true, DeadToGround = true, DestroyAfterDead = true, CanHideAfterDead = true;
  bool ArrowCanStick = true;
  std::vector<Ref<Object>> ArrowHitted;  // arrows that stick in it
  Ref<Object> Arrow;                     // the one that killed it

  virtual void StartMy();
  void ApplyUID(const std::string& uid) { UID = uid; }
  void SetupDamageHud();

  virtual void ApplyDamage(DamagePackage& dm);
  virtual void OnHit(DamagePackage&) {}
  virtual void OnHPChange();
  // Whether it dodges this attacker; the attacker asks before it fills IsMissing.
  bool IsEvasion(Ref<CharacterSystem> attacker);
  void StackingDamage();
  void UpdateDamage();  // looks at the health now instead of in the next frame
  void SetLock(bool locked);
  void ResetWW();
  void MustShowCombo() { enableShowCombo = true; }
  void MustShowComboStart();
  void ShowCombo();
  void OneHitKill(Ref<Object> arrow) { Arrow = arrow; }
  Ref<Object> Ride() const;  // the vehicle under it, where blows and shots at a rider land

  void Dead();
  virtual void Dead(bool copytransfrom);
  virtual void JustDead();  // dead, but it stays where it is, without a body
  virtual void ReSpawn(bool fullhp);
  void CloseAll();  // the panels of the screen

  void created() override;
  void frame() override;

 protected:
  float healthPointTmp = 0, cooldownAfterHit = 0, timeTmpResetDamage = 0;
  bool stacking = false, enableShowCombo = false;
  Ref<FXTextUp> comboText;

 private:
  // --- a hit (damage_manager.cpp)
  bool ignores(const DamagePackage& dm) const;
  void showMiss(const DamagePackage& dm);
  void splashFace(const DamagePackage& dm);
  float dealt(DamagePackage& dm) const;
  void takeHit(DamagePackage& dm);
  void countForCombo(float damage);
  void showHit(DamagePackage& dm, float damage);
  void showNumber(const DamagePackage& dm, float damage, bool ownTeam);
  Routine fxAfterDelay();
  void showComboWhenDue();
  void forgetFight();

  // --- the end (damage_manager_death.cpp)
  void recordKill();
  void payForKill();
  void leaveBody(bool copytransfrom);
  void moveArrowsTo(const Ref<Object>& body);
  void HidingThisObj();
};
