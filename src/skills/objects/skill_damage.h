#pragma once
#include "characters/damage/damage_package.h"
#include "skills/objects/skill_base.h"

class Body;

// A blast around itself. It goes off at once, or is thrown and goes off when it meets an enemy, when its fuse has burnt
// down, or when it is told "ActiveSkill".
class SkillDamage : public SkillBase {
 public:
  // --- when it goes off
  float ActiveDelay = 0;
  float Cooldown = 0;           // above 0: a fuse, and touching does nothing
  bool TargetHitActive = true;  // when it meets an enemy
  bool HittedDestroy = true;    // the ground spoils it
  std::string Indicator;        // an emotion shown over it while the player is near

  // --- how it is thrown
  Ref<Body> Rig;
  Vec2 Force{10, 1};
  float ForceY = 100;  // hundredths by which a throw may go higher or lower
  float TorqueSpeed = 0;
  bool ToTargetAtFront = false;
  bool CurveMove = false, Homing = true;  // moved straight to its target, not pushed
  float ForceUp = 1, CurveSpeed = 30;
  Vec2 MoveDirection;  // the player dashes this way
  float MoveTime = 0;

  // --- what it does
  bool PureDamage = false;
  bool Breakable = false;  // it breaks things too
  float BreakDistance = 5;
  Ref<Object> StunnerObj, FXAfterHit;
  float EQPower = 0, EQDuration = 0;
  bool SFXAfterUse = true;  // false: it sounds only when it has hit
  bool DestroyAfterHit = false;
  float DestroyTime = 0;

  void ActiveSkill();
  void SkillActive();
  void AddForceCurveToTarget(Ref<Object> target);

  void started() override;
  void physicsStep() override;
  void frame() override;
  void touchBegan(const Touch& touch) override;

 private:
  Routine activation();
  void launch();
  void throwAtFront();
  void hitActive(const Object& hit);
  void destroyHitted();
  void showIndicator();
  DamagePackage blast() const;
  bool strikeAround(const DamagePackage& hit);

  float timeCount = 0;
  bool actived = false;
  Ref<Object> choosedTarget, indicator;
  Vec3 directionCurve;
};

// Stars round a head: stuns the character it hangs on for as long as the skill says that put it there.
class SkillStunner : public Component {
 public:
  float LifeTime = 3;

  void ApplySkillDamage(Ref<SkillBase> skill);
  void started() override { object().Destroy(LifeTime); }
};

// Throws a character that can be thrown, and stuns it where there is a marker.
void KnockAndStun(CharacterSystem& character, Vec2 impulse, const Ref<Object>& marker, SkillBase& skill);
