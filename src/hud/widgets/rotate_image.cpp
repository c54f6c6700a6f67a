#include "hud/widgets/rotate_image.h"

#include <numbers>

#include "engine/time/clock.h"

DESCRIBE(RotateImage, Component) {
  FIELDS(Speed)
  METHODS(Starting)
}

void RotateImage::frame() {
  angle += Speed * Clock::FrameTime();
  object().SetLocalRotation(angle * 180 / std::numbers::pi_v<float>);
}
