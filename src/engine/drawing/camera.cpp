#include "engine/drawing/camera.h"

#include "engine/drawing/painter_frame.h"
#include "engine/drawing/world_view.h"
#include "engine/pictures/pictures.h"

DESCRIBE(Camera, Component) { FIELDS(FieldOfView, Background, Width, Height, OnlyLayers, DrawsInterface) }

WorldView::WorldView(const Camera& camera, Vec2 targetSize)
    : eye(camera.object().Position()),
      size(targetSize),
      middle(targetSize * 0.5f),
      focal(targetSize.y / 2 / std::tan(camera.FieldOfView / 2 * kRadians)) {
  middle.x -= focal * std::tan(camera.Turn * kRadians);  // near and far move alike, unlike with a step aside
}

Ref<Camera> Camera::Main() {
  for (Component* c : ClassOf<Camera>().Live())
    if (Camera* camera = static_cast<Camera*>(c); !camera->DrawsPicture()) return camera;
  return {};
}

static WorldView viewOf(const Camera& camera) {
  return WorldView(camera, camera.DrawsPicture()
                               ? Vec2(static_cast<float>(camera.Width), static_cast<float>(camera.Height))
                               : Screen::Size());
}

float Camera::HalfHeight(float atZ) const {
  return std::max(0.0f, atZ - object().Position().z) * std::tan(FieldOfView / 2 * kRadians);
}
float Camera::HalfWidth(float atZ) const {
  const Vec2 size = viewOf(*this).size;
  return size.y > 0 ? HalfHeight(atZ) * size.x / size.y : 0;
}
Box Camera::View(float atZ) const {
  const Vec2 half{HalfWidth(atZ), HalfHeight(atZ)};
  const Vec2 turned{(atZ - object().Position().z) * std::tan(Turn * kRadians), 0};
  return {object().Position().xy() + turned - half, half * 2};
}

Vec2 Camera::ToScreen(Vec3 world) const { return viewOf(*this).ToPixels(world); }
Vec2 Camera::ToViewport(Vec3 world) const {
  const WorldView view = viewOf(*this);
  const Vec2 pixels = view.ToPixels(world);
  return {pixels.x / view.size.x, pixels.y / view.size.y};
}
Vec3 Camera::ToWorld(Vec2 screen, float atZ) const {
  const WorldView view = viewOf(*this);
  const float scale = view.Scale(atZ);
  return scale > 0 ? Vec3(view.eye.xy() + (screen - view.middle) / scale, atZ) : Vec3(view.eye.xy(), atZ);
}

Picture Camera::Drawing() const { return drawing_; }

void Camera::makeTarget() {
  static int number = 0;
  Painter::FreeTarget(target_);
  target_ = Painter::MakeTarget(Width, Height);
  const std::string name = drawing_ ? drawing_.Path() : Str("camera ", ++number);
  drawing_ = Pictures::OfTarget(name, target_);
}

void Camera::destroyed() {
  if (!target_) return;
  Painter::FreeTarget(target_);
  Pictures::Forget(drawing_);
}
