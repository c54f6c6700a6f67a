#include "menus/start/menu_camera.h"

#include <cmath>
#include <numbers>

#include "engine/time/clock.h"

DESCRIBE(GUICameraController, Component) {
  FIELDS(Target, Speed, Drift, DriftSeconds)
  METHODS(CameraSelect)
}
DESCRIBE(GUICameraTrigger, Component) { FIELDS(CameraPos) }

void GUICameraController::created() { GUICameraInstance::Cam = *this; }

void GUICameraController::frame() {
  if (!Target) return;
  const float turn =
      static_cast<float>(Clock::SceneTime()) / std::max(DriftSeconds, 0.1f) * 2 * std::numbers::pi_v<float>;
  const Vec3 wanted = Target->Position() + Vec3{Drift.x * std::sin(turn), Drift.y * std::sin(turn * 2), 0};
  object().SetPosition(Lerp(object().Position(), wanted, Speed * Clock::FrameTime()));
}

void GUICameraTrigger::enabled() {
  if (GUICameraInstance::Cam) GUICameraInstance::Cam->Target = CameraPos;
}
