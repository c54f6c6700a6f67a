#pragma once
#include "skills/objects/buffs.h"

class Particles;

// Finds ammunition for the weapon in hand, or some by chance.
class HunterBuffReload : public SkillBase {
 public:
  std::vector<Ref<Particles>> FX;  // each named as the ammunition that it shows
  void started() override;

 private:
  void showFX(size_t index);
};

// The wild walk: unseen, and perhaps healed by the enemies around.
class HunterBuffWW : public StealthBuff {
 public:
  bool PassCanHeal = false;
  Ref<Object> FX;  // of the healing
  Vec3 Offset;

  void started() override;
  void touchBegan(const Touch& touch) override;
  void lateFrame() override;

 private:
  void feast();

  float timeTmp = 0.2f;  // the first healing shows at once
};

// Reloading takes no time.
class HunterNoReload : public TimedBuff {
 public:
  void started() override;
  void lateFrame() override {}
  void disabled() override;
};

// Puts a price on every creature of the place.
class HunterBounty : public SkillBase {
 public:
  Ref<Object> BountyAim;
  bool CanRandom = false;  // between half the price and all of it
  void started() override;
};
