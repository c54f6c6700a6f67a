#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class CharacterSystem;
class DamageManager;

// A zone that hurts whoever of its target tags comes near or touches it, in the name of the character that owns it.
class DamageOnHit : public Component {
 public:
  Ref<CharacterSystem> OwnerCharacter;
  bool FromPlayer = false;  // the player owns it
  std::vector<std::string> TargetTags;
  Vec3 OwnerOffset;
  float DamageRanged = 2, DamageDelay = 1;
  Vec2 Push;
  bool Breakable = false;  // hurts things that break, too

  void frame() override;
  void touchBegan(const Touch& touch) override;

 private:
  void damage(const Ref<Object>& target);

  double delayTmp = 0;
  bool pushed = false;
};

// Nothing hurts it in its first seconds.
class ImmutalOnStart : public Component {
 public:
  float ImmutalDelay = 3;
  void enabled() override;
  void frame() override;

 private:
  Ref<DamageManager> damager;
  double timeTmp = 0;  // when it appeared
  bool working = true;
};
