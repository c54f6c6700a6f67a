#include "hud/widgets/layout_keepers.h"

DESCRIBE(SliderSnap, Component) { FIELDS(Slide, SnapInterval) }

void SliderSnap::frame() {
  if (Slide && SnapInterval > 0)
    Slide->Set(static_cast<float>(Numbers::RoundEven(Slide->Value / SnapInterval)) * SnapInterval);
}
