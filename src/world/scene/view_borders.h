#pragma once
#include "engine/objects/component.h"

// The part of a place that the camera may show. Beyond it the world isn't built.
class ViewBorders : public Component {
 public:
  float Left = 0, Right = 0, Bottom = -2, Top = 7;
  float Lift = 0;  // in hilly places: it looks higher by this share of its half height, and so sees less earth

  // The nearest middle from which a view of that half size stays inside; a larger one looks at the middle.
  Vec2 Hold(Vec2 middle, Vec2 halfSize) const;
};
