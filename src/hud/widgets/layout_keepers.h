#pragma once

#include "engine/ui/controls.h"

// Small things that keep an element of the screen in its place, or at its size.

// A slider that stops only at even steps.
class SliderSnap : public Component {
 public:
  Ref<Slider> Slide;
  float SnapInterval = 0.1f;
  void frame() override;
};
