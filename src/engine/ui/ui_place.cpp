#include "engine/ui/ui_place.h"

#include "engine/drawing/camera.h"
#include "engine/ui/ui_rect.h"

bool UiPlace::Contains(Vec2 point) const {
  return matrix.Determinant() != 0 && Own().Contains(matrix.Inverse().Apply(point));
}

UiPlace UiPlaces::Below(const UiPlace& parent, const Object& object, const UiRect* rect) {
  UiPlace place;
  Vec2 at = object.LocalPosition().xy();
  if (rect) {
    Vec2 span = rect->Anchor.max - rect->Anchor.min;
    place.size = parent.size * span + rect->Size;
    place.pivot = rect->Pivot;
    at += parent.size * (rect->Anchor.min + span * rect->Pivot - parent.pivot) + rect->At;
  } else {
    place.size = parent.size;
    place.pivot = parent.pivot;
  }
  Vec3 scale = object.Scale();
  float turn = object.LocalRotation(), cos = 1, sin = 0;
  if (turn != 0) {
    cos = std::cos(turn * kRadians);
    sin = std::sin(turn * kRadians);
  }
  place.matrix =
      parent.matrix * Object::Matrix{cos * scale.x, sin * scale.x, -sin * scale.y, cos * scale.y, at.x, at.y};
  return place;
}

static const UiRect* rectOf(const Object& object) { return object.Get<UiRect>().get(); }

// What is not on a canvas yet, as templates are, is measured as if it lay on the main one.
static Vec2 sizeAbove(const Object& object) {
  Ref<Object> parent = object.Parent();
  return parent ? UiPlaces::SizeOf(*parent) : UiPlaces::ScreenCanvasSize(true);
}

Vec2 UiPlaces::SizeOf(const Object& object) {
  if (Ref<Canvas> canvas = object.Get<Canvas>()) return canvas->Size();
  const UiRect* rect = rectOf(object);
  if (!rect) return sizeAbove(object);
  Vec2 span = rect->Anchor.max - rect->Anchor.min;
  return span == Vec2{} ? rect->Size : sizeAbove(object) * span + rect->Size;
}

UiPlace UiPlaces::OnCanvas(const Object& object) {
  if (Ref<Canvas> canvas = object.Get<Canvas>()) return {{}, canvas->Size()};
  Ref<Object> parent = object.Parent();
  return Below(parent ? OnCanvas(*parent) : UiPlace{{}, ScreenCanvasSize(true)}, object, rectOf(object));
}

UiPlace UiPlaces::OnScreen(const Object& object) {
  UiPlace place = OnCanvas(object);
  place.matrix = ToScreen(Canvas::Of(object).get()) * place.matrix;
  return place;
}

static Box screenPart(bool safeArea) { return safeArea ? Screen::SafeArea() : Box{{}, Screen::Size()}; }
static float pixelsPerUnit() {
  const Vec2 screen = Screen::Size();
  return std::max(1.0f, std::min(screen.x / UiPlaces::kScreenWidth * UiPlaces::kScreenHeight, screen.y)) /
         UiPlaces::kScreenHeight;
}

Vec2 UiPlaces::ScreenCanvasSize(bool safeArea) { return screenPart(safeArea).size / pixelsPerUnit(); }

Object::Matrix UiPlaces::ToScreen(const Canvas* canvas) {
  if (canvas && canvas->InWorld) {
    Ref<Camera> camera = Camera::Main();
    if (!camera) return {0, 0, 0, 0, 0, 0};
    const Object& board = canvas->object();
    auto onScreen = [&](Vec2 local) { return camera->ToScreen(Vec3(board.ToWorld(local), board.Depth())); };
    Vec2 middle = onScreen({0, 0}), right = (onScreen({1, 0}) - middle) / 100, up = (onScreen({0, 1}) - middle) / 100;
    return {right.x, right.y, up.x, up.y, middle.x, middle.y};
  }
  float scale = pixelsPerUnit();
  Vec2 middle = screenPart(!canvas || canvas->UsesSafeArea).Center();
  return {scale, 0, 0, scale, middle.x, middle.y};
}
