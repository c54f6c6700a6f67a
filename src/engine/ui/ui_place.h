#pragma once
#include "engine/objects/object.h"

class Canvas;
class UiRect;

// Where an element lies. Its own space has the origin at its pivot, x to the right and y up.
struct UiPlace {
  Object::Matrix matrix;  // from its own space to the canvas (origin at the centre), or on to the screen
  Vec2 size, pivot{0.5f, 0.5f};

  Box Own() const { return {-(size * pivot), size}; }
  Box Around() const { return matrix.Around(Own()); }  // the upright box around it, where the matrix leads
  bool Contains(Vec2 point) const;
};

namespace UiPlaces {
// Whatever the resolution is, a canvas has at least this size: wider screens show more at the sides, narrower ones
// above and below.
inline constexpr float kScreenWidth = 1280, kScreenHeight = 720;
Vec2 ScreenCanvasSize(bool safeArea);

// An object without a rectangle covers its parent. A place that is set on the object itself is added to the
// rectangle's: that is how animations move elements.
UiPlace Below(const UiPlace& parent, const Object& object, const UiRect* rect);
UiPlace OnCanvas(const Object& object);
UiPlace OnScreen(const Object& object);
Vec2 SizeOf(const Object& object);
Object::Matrix ToScreen(const Canvas* canvas);  // from a canvas to pixels; none: as on the main one
}  // namespace UiPlaces
