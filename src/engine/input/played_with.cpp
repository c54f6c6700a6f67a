#include "engine/input/played_with.h"

#include <algorithm>

#include "engine/time/clock.h"

static Input::Means playedWith = Input::Means::Finger;
static double clicksCountFrom = 0;  // Clock::RealNow; before that they change nothing
static bool isAtKeys = false;       // and hasn't only struck a stray one

Input::Means Input::PlayedWith() { return playedWith; }

// Whoever clicks on nothing looks for the stick.
static bool hasLeftKeys(const Input::Finger& click) {
  if (Clock::RealNow() < clicksCountFrom) return false;
  if (!isAtKeys) return true;
  return click.phase == Input::Phase::Began && !click.overInterface && PickArea::Under(click.position).empty();
}

void PlayedWith::NoteFinger(const Input::Finger& finger, bool steers) {
  if (finger.isMouse && !steers && !hasLeftKeys(finger)) return;
  playedWith = Input::Means::Finger;
  isAtKeys = false;
  clicksCountFrom = Clock::RealNow();
}

void PlayedWith::NoteKey(Input::Means means) {
  constexpr double kForEachSecond = 20, kMost = 30, kOfStrayKeys = 5;
  const double now = Clock::RealNow();
  const double earned = std::max(clicksCountFrom, now) + kForEachSecond * Clock::RealFrameTime();
  playedWith = means;
  isAtKeys = means == Input::Means::Keys && (isAtKeys || earned - now > kOfStrayKeys);
  clicksCountFrom = means == Input::Means::Keys ? std::min(earned, now + kMost) : 0;
}

void PlayedWith::Reset() {
  playedWith = Input::Means::Finger;
  clicksCountFrom = 0;
  isAtKeys = false;
}
