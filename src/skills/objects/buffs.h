#pragma once
#include "skills/objects/skill_base.h"

class PlayerCharacter;

// Skill objects that hang on the player. The inventory counts their level's values for as long as they last.

// One that does nothing else.
class TimedBuff : public SkillBase {
 public:
  Ref<PlayerCharacter> Player;  // on whom it hangs

  void started() override;
  void frame() override { liveOn(); }
};
class FarmerYumBuff : public TimedBuff {};

// One whose effect is heard from the player at once.
class HeardBuff : public TimedBuff {
 public:
  void started() override;
};
class HunterDoubleBuff : public HeardBuff {};

// Adds armour, and perhaps a better chance to block.
class SkillBuffActive : public HeardBuff {
 public:
  float ArmorAdd = 100, BlockRateAdditive = 0;

  void started() override;
};

// The player seeks out the nearest enemy and fights it without being asked, on foot.
class SkillBuff : public HeardBuff {
 public:
  float MeleeRanged = 3, RangedDistance = 7;  // reach, by the kind of weapon
  float RangedOfEffect = 10;
  bool AutoAimTarget = true;

  void frame() override;
  void disabled() override { halt(); }

 private:
  void chooseTarget();
  void halt();
  void chase(float away);
  bool attack(float away);

  Ref<Object> targetSelected;
  float attackTime = 0;
  bool melee = true, walks_ = false;
};

// Creatures overlook the player, until it ends or the player attacks.
class StealthBuff : public TimedBuff {
 public:
  void started() override;
  void lateFrame() override;
  void disabled() override;

 private:
  bool isOver_ = false;  // a blow has ended it, though its time runs on
};
