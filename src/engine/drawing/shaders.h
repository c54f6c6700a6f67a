#pragma once
#include "engine/base/vec.h"

// The few small programs that colour every pixel. Pictures come multiplied by their opacity, so light that is only
// added is drawn in the same call as everything else: its opacity is 0.
namespace Shaders {
// Flat: no picture, only colour. Special: grey and silhouettes. Masked: cut by a shape, in any look and light.
// Misty: behind a mist.
enum Program { Plain, Flat, Lit, Special, SpecialLit, Masked, Misty, kCount };

struct Mask {
  int texture = 0;
  float cutoff = 0;
  bool isInside = true;
  Vec2 uvLow, uvHigh;   // of the shape's picture
  Vec3 across, upward;  // times a pixel's (x, y, 1): its place on the shape, from 0 to 1
};

bool Make();
void Free();
void Use(Program program, float width, float height, const Mask* mask);
}  // namespace Shaders
