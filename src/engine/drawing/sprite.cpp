#include "engine/drawing/sprite.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/painter.h"

ENUM(Paint, Normal, Add, Grey, Glow, Silhouette)
ENUM(Masking, None, Inside, Outside)
ENUM(SortingLayer, Sky, Far, Back, Default, Front, Ground, Effects, UI, AlwaysTop)

DESCRIBE(Drawn, Component) { FIELDS(Tint, Sorting, Order, Look, Mask) }
DESCRIBE(Sprite, Drawn) { FIELDS(Image, FlipX, Size, Tiles, Filled, CutTop, Foot, Shade) }
DESCRIBE(SpriteMask, Component) { FIELDS(Image, Cutoff) }
DESCRIBE(SortingGroup, Component) { FIELDS(Sorting, Order) }
RECORD(ColorStop) { FIELDS(At, Value) }
DESCRIBE(SkyGradient, Drawn) { FIELDS(Stops) }

bool Drawn::IsSeen() const {
  const Ref<Camera> camera = Camera::Main();
  return camera && IsActiveAndEnabled() && Tint.a > 0 && camera->View(object().Depth()).Overlaps(Bounds());
}

Box Sprite::Bounds() const {
  if (!Image) return {object().Position().xy(), {}};
  const Vec2 natural = Image.Size() * 0.01f, size = Size.x > 0 && Size.y > 0 ? Size : natural;
  const Vec2 pivot = Image.Pivot() * 0.01f * Vec2{size.x / natural.x, size.y / natural.y};
  Box box{-pivot, size * Tiles};
  if (FlipX) box.min.x = pivot.x - box.size.x;
  return object().WorldMatrix().Around(box);
}

Box SkyGradient::Bounds() const {
  const Ref<Camera> camera = Camera::Main();
  return camera ? camera->View(object().Depth()) : Box{};
}
