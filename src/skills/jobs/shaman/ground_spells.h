#pragma once
#include "characters/body/targets.h"
#include "skills/objects/skill_base.h"

class Animator;
class Particles;
class Sprite;

// A row of things that rise from the ground in front of the caster, each of which hurts and stuns who stands by it.
class RisingRow : public SkillBase {
 public:
  float Frequency = 1.5f;  // from one to the next
  float DamageDistance = 1;
  Ref<Object> StunnerObj;

 protected:
  Ref<Object> raise(const Ref<Object>& thing, int index);
  void hurt(Object& target);

 private:
  std::optional<float> nextY;  // the row follows the ground
};

// Five walls of ice at once.
class WizardSkill4 : public RisingRow {
 public:
  Ref<Object> IceWall;
  std::vector<std::string> TargetTags;
  void started() override;
};

// Thorns, one after the other, that also lift.
class WizardSkill5 : public RisingRow {
 public:
  Ref<Object> Spike;
  std::string TargetTag = "Enemy";

  void started() override;
  void frame() override;

 private:
  Targets targets;  // who was there when it was cast
  float timeSpawnTmp = 0;
  int spawnIndex = 0;
};

// A wall of ice: grows, slows the enemies in it, and melts.
class WizardIcewall : public Component {
 public:
  Ref<Sprite> Self;
  float LifeTime = 3;
  Vec3 ScaleTo;
  float Speed = 0.5f;  // share of the rest that it grows in a frame
  Ref<Animator> Ani;
  Ref<Particles> Particle, SlowFX;

  void enabled() override;
  void frame() override;
  void touching(const Touch& touch) override;

 private:
  void sink();

  float timeTmp = 0, timeRemoveTmp = 0;  // for which it has stood, and sunk
};

// A thorn: each of another size, and gone in a moment.
class Spiked : public Component {
 public:
  Vec2 Size{0.5f, 1.5f};  // least and most
  Vec3 Offset;
  Ref<Sprite> Self;

  void started() override;
  void frame() override;

 private:
  float timeTmp = 0;  // since it came up
};
