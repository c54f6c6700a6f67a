#pragma once
#include "engine/objects/component.h"

// A stick or button of the screen that fades while the player uses keys or a pad. The first touch on the place of one
// brings all back, and so does one on nothing once the keys have long rested: a mouse alone can't walk without them.
// One that is used beside keys leaves them away.
class FadesForKeys : public Component {
 public:
  void frame() override;

 private:
  bool isAway_ = false;
  float keysRest_ = 0;  // seconds
};
