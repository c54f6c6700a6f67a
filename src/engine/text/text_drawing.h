#pragma once
#include "engine/base/color.h"
#include "engine/base/vec.h"
#include "engine/drawing/sprite.h"
#include "engine/text/font.h"

class WorldText;

// Draws texts that Font has laid out, through the Painter. Letters come sharp at any size: they are drawn for the
// pixels they cover and kept on a sheet.
namespace TextDrawing {
struct Look {
  Color color;
  float weight = 0;  // strokes grow by this on each side, in the layout's unit
  Color outline{0, 0, 0, 0};
  float outlineWidth = 0;      // in the layout's unit
  int visibleCharacters = -1;  // -1: all
  float leastLight = 0;        // of the colours that tags give
  Paint paint = Paint::Normal;
};
// Where the layout lies on the target, in pixels (y up): its upper left corner, one unit to the right, one unit down.
struct Place {
  Vec2 corner, right{1, 0}, down{0, -1};
};

void Draw(const Font::Layout& layout, const Place& place, const Look& look);

// A text of the world. `origin`, `right` and `up` are its object's place and its own two directions, a world unit long,
// as the camera sees them in pixels.
void Draw(const WorldText& text, Vec2 origin, Vec2 right, Vec2 up, Color tint);
}  // namespace TextDrawing
