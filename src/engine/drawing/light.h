#pragma once
#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

// How dark it is: the colour that multiplies the world, at the top and the bottom of the view. White is full day.
namespace Darkness {
void Set(Color top, Color bottom);
inline void Set(Color all) { Set(all, all); }
Color Top();
}  // namespace Darkness

// A light over the darkness, and a little glow added on top of it.
class Light : public Component {
 public:
  Picture Image;    // its shape, which turns with the object; none: a soft round one
  float Range = 3;  // radius in world units; half the longer side of a picture
  Color Tint{1, 0.69f, 0.39f};
  float Intensity = 0.8f, Glow = 0.25f;
  bool Fills = false;  // it only makes up for the darkness, and never outshines the day
  float Flicker = 0;   // share of the intensity that comes and goes
};
