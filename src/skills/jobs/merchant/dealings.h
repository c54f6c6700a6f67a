#pragma once
#include "skills/objects/skill_base.h"

// Potions of one colour, by chance.
class MixPotion : public SkillBase {
 public:
  void started() override;
};

// Plants a sale board.
class MerchantPromotion : public SkillBase {
 public:
  Ref<Object> BillboardPromotion;
  void started() override;
};

// While it stands, more customers come to the player's stall.
class SaleBoard : public Component {
 public:
  Ref<Object> VFX;

  void ApplyValues(const SkilledValuesData& skilled);
  void playVFX();

  void enabled() override { playVFX(); }
  void frame() override;

 private:
  std::optional<SkilledValuesData> mySkill;
  float timeTmp = 0;  // for which the board has stood
};

// Goods of different kinds drop around the player.
class MerchantRandomItem : public SkillBase {
 public:
  void started() override;
};

// Hires helpers who follow the player for a while.
class MerchantSlaver : public SkillBase {
 public:
  Ref<Object> Slave;
  float Size = 3;  // they appear so far to either side
  void started() override;
};

// Picks up all that lies around.
class MerchantSuckEverything : public SkillBase {
 public:
  void started() override;
};
