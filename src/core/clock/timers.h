#pragma once
#include <cstdint>

#include "engine/time/clock.h"

// The game's own time, and the ways in which its parts count it.

int64_t GameNow();      // game seconds since the world began
float GameFrameTime();  // 0 while the game is paused

// Counts a timer up. True, and back to 0, when it has reached `every`.
bool CountTo(float& timer, float every, float passed = Clock::FrameTime());

// For work that is done once a second.
class SecondTick {
 public:
  bool Take();  // true once a second

 private:
  double last_ = 0;
};
