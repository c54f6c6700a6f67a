#include "world/scene/view_borders.h"

DESCRIBE(ViewBorders, Component) { FIELDS(Left, Right, Bottom, Top, Lift) }

static float hold(float middle, float low, float high, float half) {
  return high - low <= half * 2 ? (low + high) / 2 : std::clamp(middle, low + half, high - half);
}

Vec2 ViewBorders::Hold(Vec2 middle, Vec2 halfSize) const {
  return {::hold(middle.x, Left, Right, halfSize.x), ::hold(middle.y + Lift * halfSize.y, Bottom, Top, halfSize.y)};
}
