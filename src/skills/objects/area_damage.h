#pragma once
#include "characters/damage/damage_package.h"
#include "skills/objects/skill_base.h"

// One strike at the enemies in front of it, with four bursts around a point.
class SkillHitDamage : public SkillBase {
 public:
  Ref<Object> SpawnObject, Point;

  void started() override;

 private:
  void showBursts();
};

// A spike that runs along the ground the way the player looks, and lifts whoever it comes near.
class SpikerGround : public SkillBase {
 public:
  Vec2 Force{10, 1};  // x: its way in one frame
  float PushUp = 20;
  Ref<Object> StunnerObj;
  Ref<Object> Spiker;   // what it leaves behind...
  float SpawnRate = 0;  // ... every so many seconds
  Ref<Object> Obj;
  float Cooldown = 0;

  void ActiveSkill();
  void SkillActive();

  void started() override;
  void frame() override;
  void touchBegan(const Touch& touch) override;

 private:
  DamagePackage hit() const;

  float dirX = 0, spawnTimeTmp = 0;
};

// For one second the player strikes again and again at all that is around; the object stays with the player.
class Flurry : public SkillBase {
 public:
  float Ranged = 3;
  float Damage = 10;  // of one strike; the level's share of the player's, where there is one
  std::vector<std::string> Tags;
  Vec3 Offset;

  void started() override;
  void frame() override;
  void lateFrame() override;

 protected:
  Flurry(float every, bool showsCombo) : every_(every), showsCombo_(showsCombo) {}

 private:
  void strike();

  float every_, timeTmp = 0;  // since the last strike
  bool showsCombo_;
};
