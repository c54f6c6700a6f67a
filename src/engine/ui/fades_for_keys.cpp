#include "engine/ui/fades_for_keys.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_rect.h"

DESCRIBE(FadesForKeys, Component) {}

void FadesForKeys::frame() {
  constexpr float kSeconds = 0.3f;
  const float way = Input::PlayedWith() == Input::Means::Finger ? 1 : -1;
  float& alpha = object().Need<UiGroup>()->Alpha;
  alpha = std::clamp(alpha + way * Clock::RealFrameTime() / kSeconds, 0.0f, 1.0f);
}
