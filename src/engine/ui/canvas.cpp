#include "engine/drawing/camera.h"
#include "engine/objects/find.h"
#include "engine/ui/ui_place.h"
#include "engine/ui/ui_rect.h"

DESCRIBE(Canvas, Component) { FIELDS(Order, InWorld, BelowAlwaysTop, UsesSafeArea) }
DESCRIBE(UiGroup, Component) { FIELDS(Alpha, CatchesTouches, Usable, InFront) }

Vec2 Canvas::Size() const {
  if (!InWorld) return UiPlaces::ScreenCanvasSize(UsesSafeArea);
  Ref<UiRect> board = Get<UiRect>();
  return board ? board->Size : Vec2{100, 100};
}

Vec2 Canvas::FromWorld(Vec3 world) const {
  Ref<Camera> camera = Camera::Main();
  return camera ? FromScreen(camera->ToScreen(world)) : Vec2{};
}
Vec2 Canvas::FromScreen(Vec2 pixels) const { return UiPlaces::ToScreen(this).Inverse().Apply(pixels); }

Ref<Canvas> Canvas::Of(const Object& object) { return object.GetUpward<Canvas>(); }

Ref<Canvas> Canvas::Main() {
  for (const Ref<Canvas>& canvas : Find::All<Canvas>())
    if (!canvas->InWorld) return canvas;
  return {};
}
