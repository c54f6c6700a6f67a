#include "core/clock/timers.h"

#include "core/clock/game_timer.h"
#include "core/quorvel.h"

int64_t GameNow() { return Quorvel.timer ? Quorvel.timer->GameTime : 0; }
float GameFrameTime() { return Clock::FrameTime() * Quorvel.TimeScale; }

bool CountTo(float& timer, float every, float passed) {
  const bool due = timer >= every;
  timer = due ? 0 : timer + passed;
  return due;
}

bool SecondTick::Take() {
  if (Clock::SceneTime() <= last_ + 1) return false;
  last_ = Clock::SceneTime();
  return true;
}
