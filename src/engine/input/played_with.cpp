#include "engine/input/played_with.h"

#include <algorithm>

#include "engine/time/clock.h"

static Input::Means playedWith = Input::Means::Finger;
static double clicksCountFrom = 0;  // Clock::RealNow; before that they change nothing

Input::Means Input::PlayedWith() { return playedWith; }

void PlayedWith::NoteFinger(const Input::Finger& finger, bool steers) {
  if (finger.isMouse && !steers && Clock::RealNow() < clicksCountFrom) return;
  playedWith = Input::Means::Finger;
  clicksCountFrom = Clock::RealNow();
}

void PlayedWith::NoteKey(Input::Means means) {
  constexpr double kForEachSecond = 20, kMost = 30;
  const double now = Clock::RealNow();
  const double earned = std::max(clicksCountFrom, now) + kForEachSecond * Clock::RealFrameTime();
  playedWith = means;
  clicksCountFrom = means == Input::Means::Keys ? std::min(earned, now + kMost) : 0;
}

void PlayedWith::Reset() {
  playedWith = Input::Means::Finger;
  clicksCountFrom = 0;
}
