#pragma once
#include "engine/objects/component.h"

// A stick or button of the screen that fades while the player uses keys or a pad. The first touch on the place of one
// brings all back.
class FadesForKeys : public Component {
 public:
  void frame() override;

 private:
  bool isAway_ = false;
};
