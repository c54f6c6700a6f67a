#pragma once

#include "characters/damage/damage_package.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Body;
class ItemData;

// Stops an arrow that no longer moves, and shows it lying.
class ArrowStopChecker : public Component {
 public:
  Ref<Body> MyRig;
  Ref<Object> Normal, Hitted;
  void lateFrame() override;
};

// Gives its item back to the player who comes near.
class PickingArrow : public Component {
 public:
  Ref<ItemData> Item;
  int Count = 1;
  float Delay = 2;
  void lateFrame() override;

 private:
  float delayCounter = 0;
};

// Removes what sticks in something after a while.
class StickingRemover : public Component {
 public:
  float TimeDuration = 3;
  void frame() override;
};
