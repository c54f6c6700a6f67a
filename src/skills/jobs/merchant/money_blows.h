#pragma once
#include "engine/pictures/picture.h"
#include "skills/objects/skill_base.h"

class NPCCharacter;
class Particles;

// Coins for the enemies around: the richer the player, the more they hurt.
class MoneyAttack : public SkillBase {
 public:
  float Damage = 0, Ranged = 0;
  Ref<Particles> FX;

  void ActiveSkill();
  void started() override;
};

// The enemies in front pay, are hit, and are angry from then on.
class StolenSkill : public SkillBase {
 public:
  Picture Icon;
  Ref<Particles> FX;

  void ActiveSkill();
  void started() override;

 private:
  void rob(NPCCharacter& enemy);
};
