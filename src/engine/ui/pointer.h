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
constexpr double kDoubleTap = 0.5;  // seconds within which its second half comes

// Whether an element at this point of the screen catches touches, so that the world behind it gets none.
bool Catches(Vec2 screen);
// Whether a touch closed a window here a moment ago. Until that is over, a new one starts nothing but the thumbs' own
// buttons.
bool HasJustClosed(Vec2 screen);
// Whether this came, or came to light, where a touch was a moment ago. The second half of a double tap can't mean it.
bool HasJustCome(const Object& element, Vec2 screen);
// Whether one fingertip covers both.
bool IsSameSpot(Vec2 a, Vec2 b);
// Whether the pointer, or the last touch, is over this or something below it.
bool IsUnderPointer(const Object& object);
// Where the fingers are that began on this and can draw it along.
std::vector<Vec2> FingersOn(const Object& object);
}  // namespace Interface
