#include "world/scene/far_layer.h"

#include "core/clock/game_timer.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/drawing/camera.h"
#include "engine/time/clock.h"
#include "world/sky/game_atmosphere.h"

ENUM(Takes, Nothing, Air, Fog, Night, Clear)

DESCRIBE(FarLayer, Component) {
  FIELDS(Depth, Every, Drift, Hour)
  ORDER(950)  // after what moves the camera
}
DESCRIBE(SkyPath, Component) { FIELDS(Rises, Sets, Width, Height, Horizon) }

namespace {
constexpr float kEyeDistance = 15;  // at the usual zoom
constexpr float kEyeHeight = 2.5f, kHalfHeight = 4.5f;

float wrapped(float x, float length) { return x - std::floor(x / length) * length; }
}  // namespace

void FarLayer::created() {
  drawn_ = Get<Drawn>();
  if (drawn_) own_ = drawn_->Tint;
  seen_ = object().LocalPosition().xy();
}

void FarLayer::started() {
  const Vec3 scale = object().Scale();
  object().SetScale({scale.x * Depth, scale.y * Depth, scale.z});
  lateFrame();
}

void FarLayer::lateFrame() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Vec3 eye = camera->object().Position();
  const float z = (Depth - 1) * kEyeDistance, half = camera->HalfWidth(z) / Depth;
  seen_.x += Drift * GameFrameTime();
  float x = seen_.x - eye.x / Depth;
  if (Every > 0) {
    x = wrapped(x + Every / 2, Every) - Every / 2;
  } else if (const float width = widthOfOne(); width > 0) {
    x = wrapped(x + half, width) - half - width;
    As<Sprite>(drawn_)->Tiles.x = std::ceil(half * 2 / width) + 1;
  }
  float y = kEyeHeight + (seen_.y - kEyeHeight) * Depth;
  if (Depth < 1) y -= std::max(0.0f, camera->HalfHeight(z) - kHalfHeight * Depth);
  object().SetPosition({eye.x + x * Depth, y, z});
}

// As it is seen.
float FarLayer::widthOfOne() const {
  const auto* sprite = dynamic_cast<const Sprite*>(drawn_.get());
  return sprite ? sprite->Image.Size().x * 0.01f * std::abs(object().Scale().x) / Depth : 0;
}

void FarLayer::Colour(const SkyLook& look) {
  if (!drawn_) return;
  switch (Hour) {
    case Takes::Nothing:
      break;
    case Takes::Air:
      drawn_->Tint = own_ * Lerp(look.near, look.far, (Depth - 2) / 6);
      break;
    case Takes::Fog:
      drawn_->Tint = own_ * look.fog;
      break;
    case Takes::Night:
      drawn_->Tint = Lerp(Colors::Black, own_, look.clear).WithAlpha(drawn_->Tint.a);
      break;
    case Takes::Clear:
      drawn_->Tint = own_.WithAlpha(own_.a * look.clear);
      break;
  }
}

void SkyPath::frame() {
  const Ref<FarLayer> layer = Get<FarLayer>();
  if (!layer || !Quorvel.timer) return;
  const float way = wrapped(Quorvel.timer->WorldDate.deltaHour - Rises, 24) / wrapped(Sets - Rises, 24);
  const float height = way < 1 ? std::sqrt(std::sin(way * 3.14159f)) : -1;
  layer->SeeAt({(way - 0.5f) * Width, Horizon + Height * height});
}
