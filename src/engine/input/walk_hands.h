#pragma once
#include <functional>
#include <string>

#include "engine/objects/object.h"

// How a written walk presses what it names: with a finger, the mouse, keys or a pad.
namespace WalkHands {
bool Choose(const std::string& how);  // "touch", "mouse", "keys", "pad"; false: there is no such way

// Keys and a pad lead the mark to the control step by step. At the end `done` hears what went wrong, if anything.
// False: this is left to a finger, as is all that the mark never goes to.
bool Press(Ref<Object> element, Vec2 pixel, double seconds, std::function<void(std::string)> done);
}  // namespace WalkHands
