#pragma once
#include "engine/objects/component.h"

class PlayerCharacter;

// A place to lie down. The player stays until it wants to walk away.
class Sleeper : public Component {
 public:
  Ref<Object> Pointer;   // where the player lies
  Ref<Object> Collider;  // shown while somebody lies there
  int SleepDir = 1;      // 1: faces left, -1: right
  bool Sleeped = false;

  void Select();

  void enabled() override { Show(Collider, false); }
  void disabled() override;
  void lateFrame() override;

 private:
  void hold(PlayerCharacter& player);
  Routine wokeUpDelay();
  void letGo();
  bool isWaking_ = false;
};
