#include "engine/ui/fades_for_keys.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/hit_test.h"

DESCRIBE(FadesForKeys, Component) {}

void FadesForKeys::frame() {
  constexpr float kSeconds = 0.3f;
  isAway_ = isAway_ || Input::LastMeans() != Input::Means::Finger;
  for (const Input::Finger& finger : Input::Touches()) {
    const Ref<Object> met = finger.phase == Input::Phase::Began ? HitTest(finger.position).Met() : nullptr;
    if (met && met->GetUpward<FadesForKeys>()) isAway_ = false;
  }
  float& alpha = object().Need<UiGroup>()->Alpha;
  alpha = std::clamp(alpha + Clock::RealFrameTime() / kSeconds * (isAway_ ? -1.0f : 1.0f), 0.0f, 1.0f);
}
