#pragma once
#include <vector>

#include "engine/base/vec.h"

class Object;

// A touch on an element of the interface, as its components are told.
struct PointerPress {
  int finger = 0;
  Vec2 screen, moved;  // pixels
};

namespace Interface {
// Whether an element at this point of the screen catches touches, so that the world behind it gets none.
bool Catches(Vec2 screen);
// Whether the pointer, or the last touch, is over this or something below it.
bool IsUnderPointer(const Object& object);
// Where the fingers are that began on this and can draw it along.
std::vector<Vec2> FingersOn(const Object& object);
}  // namespace Interface
