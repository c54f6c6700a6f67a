#pragma once
#include "skills/objects/skill_base.h"

// Some common fish, for nothing.
class GiveFreeFishs : public SkillBase {
 public:
  Ref<Object> FX;
  Vec3 Offset, RideOffset;  // of the effect
  void started() override;
};

// Sells all fish in the bag.
class SellFishAnyPlace : public SkillBase {
 public:
  Ref<Object> FX;
  void started() override;
};

// On the raft: a fisherman who has the skill finds fish aboard.
class RaftSkill : public Component {
 public:
  void started() override { Run(giveFish()); }

 private:
  Routine giveFish();
};

// On the raft: makes it a boat for a captain, who finds rare fish and money aboard whenever the skill is ready.
class CaptainSkill1_Active : public Component {
 public:
  bool CanGiveSkill = true;
  Ref<Object> RaftObject, BoatObject;

  void enabled() override;
  void lateFrame() override;

 private:
  Routine giveCatch();
};
