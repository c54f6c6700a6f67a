#pragma once
#include "core/map/warp_loader.h"
#include "skills/objects/skill_base.h"

// Skills that open a screen. They cool down when what the screen offers is taken, not before.

// The exchange.
class MerchantInvestor : public SkillBase {
 public:
  void started() override;

 private:
  Routine openInvester();
};

// The pocket forge, for things below a level.
class MerchantOpenUpgrader : public SkillBase {
 public:
  void started() override;

 private:
  Routine openUpgradeItem();
};

// The list of branches, one more at each level, and the balloon that goes there.
class MerchantOpenWarp : public SkillBase {
 public:
  std::vector<WarpStructure> Warps;
  Ref<Object> Ballon;

  void started() override;

 private:
  void callBalloon();
};

// Floats over to the player and bobs there.
class MerchantBallon : public Component {
 public:
  bool Moved = false;
  float Speed = 1;  // share of the way in a frame

  void ApplyNewMove();
  void started() override;
  void frame() override;

 private:
  Vec3 scale, pointToGo;
};
