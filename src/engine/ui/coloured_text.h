#pragma once
#include <string_view>

#include "engine/base/color.h"
#include "engine/base/vec.h"

// Texts with <color> tags in developers' windows. Only inside `drawGui`.
namespace ColouredText {
void Write(std::string_view text, Color colour = Colors::White);  // into the window that is being made
// Over the game, so many pixels from the upper left corner of the screen; on a dark plate if `plate` has a size.
void WriteAt(Vec2 place, std::string_view text, float fontSize, Color colour = Colors::White, Vec2 plate = {});
}  // namespace ColouredText
