#pragma once
#include "engine/base/vec.h"

// A touch on an element of the interface, as its components are told.
struct PointerPress {
  int finger = 0;
  Vec2 screen, moved;  // pixels
  float heldSeconds = 0;
};
