#include "menus/start/menu_camera.h"

#include <cmath>
#include <numbers>

#include "engine/device/device.h"
#include "engine/time/clock.h"

DESCRIBE(GUICameraController, Component) {
  FIELDS(Target, Speed)
  METHODS(CameraSelect)
}
DESCRIBE(GUICameraTrigger, Component) { FIELDS(CameraPos) }

void GUICameraController::created() { GUICameraInstance::Cam = *this; }

// A camera always looks straight at the world: instead of turning, it moves to where it would look.
void GUICameraController::frame() {
  if (const std::optional<float> tipped = Device::Tilt()) rotateSpeed = -*tipped;
  rotationTarget = -10 * rotateSpeed;
  turn_ = LerpAngle(turn_, rotationTarget, 0.01f);
  if (!Target) return;
  const Vec3 aside(-Target->Position().z * std::sin(turn_ * std::numbers::pi_v<float> / 180), 0);
  object().SetPosition(Lerp(object().Position(), Target->Position() + aside, Speed * Clock::FrameTime()));
}

void GUICameraTrigger::enabled() {
  if (GUICameraInstance::Cam) GUICameraInstance::Cam->Target = CameraPos;
}
