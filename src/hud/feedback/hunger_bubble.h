#pragma once
#include "engine/objects/component.h"

// A bubble over the player's head, now and then while there is no food in the stomach.
class HungerBubble : public Component {
 public:
  Ref<Object> Bubble;
  float Seen = 3, Every = 20;  // seconds

  void frame() override;

 private:
  float hungryFor_ = 0;
};
