#include "minigames/space_war/stage_helpers.h"

#include <algorithm>

#include "engine/base/chance.h"
#include "engine/drawing/camera.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_rect.h"

using SideType = ScreenEdgeDetector::SideType;
ENUM(SideType, Up, Down, Left, Right)
DESCRIBE(ScreenEdgeDetector, Component) { FIELDS(Side, Offset, Delay) }
DESCRIBE(ParticleSizeSetup, Component) {
  FIELDS(Particles, Min, Max)
  METHODS(ApplySize)
}
DESCRIBE(RandomColor, Component) { FIELDS(Renderer, Color1, Color2) }

void ScreenEdgeDetector::frame() {
  constexpr Vec2 kOnScreen[] = {{0.5f, 1}, {0.5f, 0}, {0, 0.5f}, {1, 0.5f}};
  const Ref<Camera> camera = Camera::Main();
  const bool waits = timeTmp < Delay;
  timeTmp += Clock::FrameTime();
  if (waits || !camera) return;
  object().SetPosition(Vec3(camera->ToWorld(Screen::Size() * kOnScreen[static_cast<int>(Side)]).xy()) + Offset);
}

void ParticleSizeSetup::ApplySize(float size) {
  size = std::min(std::max(size, Min), Max);
  for (size_t i = 0; i < Particles.size(); i++) {
    if (ownSizes_.size() == i) ownSizes_.push_back(Particles[i] ? Particles[i]->Size : FloatRange());
    if (Particles[i]) Particles[i]->Size = {ownSizes_[i].Min * size, ownSizes_[i].Max * size};
  }
}

void RandomColor::enabled() {
  if (!Renderer) return;
  Renderer->Tint = Lerp(Color1, Color2, Chance::Real());
  object().SendUpward("ApplyColor", Renderer->Tint);
}
