#pragma once
#include "engine/objects/component.h"

class PlayerCharacter;

// A place to lie down. The player stays until it wants to walk away; in a bed it sleeps until morning.
class Sleeper : public Component {
 public:
  Ref<Object> Pointer;   // where the player lies
  Ref<Object> Collider;  // holds the sleeper up
  int SleepDir = 1;      // 1: faces left, -1: right
  bool WholeNight = false;
  bool Sleeped = false;

  void Select();

  void enabled() override { Show(Collider, false); }
  void lateFrame() override;

 private:
  void hold(PlayerCharacter& player);
  Routine wokeUpDelay();
  bool isWaking_ = false;
};
