#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"

DESCRIBE(PickArea, Component) { FIELDS(Offset, Size) }

static constexpr float kFarthest = 100;  // from the camera

std::vector<Ref<PickArea>> PickArea::Under(Vec2 screen) {
  std::vector<Ref<PickArea>> under;
  Ref<Camera> camera = Camera::Main();
  if (!camera) return under;
  float eye = camera->object().Depth();
  for (const Ref<PickArea>& area : Find::All<PickArea>()) {
    const Object& object = area->object();
    float distance = object.Depth() - eye;
    if (distance <= 0 || distance > kFarthest || object.WorldMatrix().Determinant() == 0) continue;
    Vec2 point = object.ToLocal(camera->ToWorld(screen, object.Depth()).xy()) - area->Offset;
    if (std::abs(point.x) <= area->Size.x / 2 && std::abs(point.y) <= area->Size.y / 2) under.push_back(area);
  }
  std::ranges::stable_sort(
      under, [](const Ref<PickArea>& a, const Ref<PickArea>& b) { return a->object().Depth() < b->object().Depth(); });
  return under;
}

Box PickArea::Bounds() const { return object().WorldMatrix().Around({Offset - Size / 2, Size}); }
