#include "menus/start/menu_camera.h"

#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/time/clock.h"

DESCRIBE(GUICameraController, Component) {
  FIELDS(Target, Speed)
  METHODS(CameraSelect)
}
DESCRIBE(GUICameraTrigger, Component) { FIELDS(CameraPos) }

void GUICameraController::created() { GUICameraInstance::Cam = *this; }

void GUICameraController::frame() {
  if (Target) object().SetPosition(Lerp(object().Position(), Target->Position(), Speed * Clock::FrameTime()));
  if (const std::optional<float> tipped = Device::Tilt()) rotateSpeed = -*tipped;
  rotationTarget = -10 * rotateSpeed;
  if (const Ref<Camera> camera = Get<Camera>()) camera->Turn = LerpAngle(camera->Turn, rotationTarget, 0.01f);
}

void GUICameraTrigger::enabled() {
  if (GUICameraInstance::Cam) GUICameraInstance::Cam->Target = CameraPos;
}
