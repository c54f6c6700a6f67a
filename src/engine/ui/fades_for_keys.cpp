#include "engine/ui/fades_for_keys.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/hit_test.h"

DESCRIBE(FadesForKeys, Component) {}

void FadesForKeys::frame() {
  constexpr float kSeconds = 0.3f, kLongRest = 5;
  const bool isKeyDown = Input::IsTouching() && Input::Touches().empty();
  keysRest_ = isKeyDown ? 0 : keysRest_ + Clock::RealFrameTime();
  for (const Input::Finger& finger : Input::Touches()) {
    if (finger.phase != Input::Phase::Began) continue;
    const Ref<Object> met = HitTest(finger.position).Met();
    const bool isOnNothing = !met && PickArea::Under(finger.position).empty();
    if (isOnNothing ? keysRest_ > kLongRest : met && met->GetUpward<FadesForKeys>()) isAway_ = false;
  }
  isAway_ = isAway_ || Input::MainMeans() != Input::Means::Finger;
  float& alpha = object().Need<UiGroup>()->Alpha;
  alpha = std::clamp(alpha + Clock::RealFrameTime() / kSeconds * (isAway_ ? -1.0f : 1.0f), 0.0f, 1.0f);
}
