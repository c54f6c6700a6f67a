#pragma once
#include "skills/objects/area_damage.h"

class Particles;

// Hurts the enemies around by a share of the player's health, and the player by a smaller one.
class ExplosionBlood : public SkillBase {
 public:
  Ref<Particles> FX;

  void ActiveSkill();
  void started() override;
};

// A rain of fists.
class Berserker_Skill2 : public Flurry {
 public:
  Berserker_Skill2() : Flurry(0.05f, true) {}
};

// One blow that sends all around flying, and a word for it.
class HeavyBlow : public SkillBase {
 public:
  float Damage = 0, Ranged = 0;
  std::vector<std::string> Tags;
  Vec2 Force;  // ahead, and up

  void Attack();
  void started() override;

 protected:
  HeavyBlow(const char* english, const char* thai) : english_(english), thai_(thai) {}

 private:
  const char *english_, *thai_;
};
class Berserker_Skill5 : public HeavyBlow {
 public:
  Berserker_Skill5() : HeavyBlow("Punch!", "ต่อย!") {}
  void started() override;
};
class Berserker_Skill6 : public HeavyBlow {
 public:
  Berserker_Skill6() : HeavyBlow("Kick!", "เตะ!") {}
};
