#pragma once
#include "engine/drawing/painter_frame.h"

// The textures and targets behind the painter's numbers.
namespace Textures {
void Start();
void Stop();
void Bind(TextureId texture);  // a number without texture draws white
void BindTarget(Painter::TargetId target);
}  // namespace Textures

// Counts the processor's time while it exists as the graphics driver's.
class InDriver {
 public:
  InDriver();
  ~InDriver();

 private:
  double began_;
};
