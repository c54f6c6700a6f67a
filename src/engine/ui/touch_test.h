#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/object.h"

// What a finger could do on the screen just now, asked by name or by text. Written walks play the game through it.
namespace TouchTest {
struct Target {
  Ref<Object> object;
  Vec2 middle;           // pixels of the screen
  Ref<Object> hidden;    // what a list has scrolled out of sight
  std::string obstacle;  // why it can't be touched now, such as "covered by Panel", or ""
};
// All active elements of the interface with this object name, or that show this text (tags don't count); first those
// that can be touched. Where a list hides the wanted one, it is drawn along, and the next search finds it in view.
std::vector<Target> Find(std::string_view nameOrText, size_t wanted = 0);
// The element that would catch a touch at a point, or none.
Ref<Object> At(Vec2 pixel);
// Whether a text is being shown, on the interface or in the world; also a part of a text.
bool IsTextSeen(std::string_view text);
}  // namespace TouchTest
