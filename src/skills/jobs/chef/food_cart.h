#pragma once
#include "skills/objects/wheeled_skill.h"

class NPCCharacter;

// The food cart: hurts whom it rolls into, and sells to all who were about when it came while the player is beside it.
class CartSkill : public WheeledSkill {
 public:
  std::vector<std::string> TargetTags;
  float HoldDistance = 0;  // above 0 it is drawn to the player, and brakes within this distance
  float BreakPower = 0.99f;
  bool CanSellItem = false;
  std::vector<Ref<NPCCharacter>> NpcAround;

  void PlayerPush(Vec2 power);

  void enabled() override;
  void started() override;
  void frame() override;
  void touchBegan(const Touch& touch) override;
  void disabled() override;

 private:
  void followPlayer();
  void sell();
  void bounceBack();

  float timeDelay = 0;
};

// The cart's handle.
class PusherCart : public Component {
 public:
  Ref<CartSkill> Cart;
  Vec2 Power;  // for a cart that looks left

  void touchBegan(const Touch& touch) override;
  void touching(const Touch& touch) override;

 private:
  bool push(const Touch& touch, float strength);
};
