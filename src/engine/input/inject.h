#pragma once
#include <string_view>

#include "engine/base/vec.h"

// Touches and keys that nobody made: for tests and written walks. They take the same road as real ones, from the next
// frame on. Points are pixels with the origin at the lower left.
namespace Inject {
void Press(Vec2 pixel, int finger = 1);
void Move(Vec2 pixel, int finger = 1);
void Release(int finger = 1);  // where it was last
void MouseButton(Vec2 pixel, bool down);
// "Space", "A", "Escape". "Pad a", "Pad lefttrigger" and a stick's "Pad leftx+" or "Pad righty-" (up) are those of a
// virtual pad, which is plugged in for it.
void HoldKey(std::string_view key);
void ReleaseKey(std::string_view key);
void Type(std::string_view text);
void ReadKeyTable();  // anew, for tests that change the data folder
}  // namespace Inject
