#pragma once
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/vec.h"
#include "engine/input/walk.h"

// The keys and the finger of a walk's step. They let go when it is over.
class Hands {
 public:
  Hands() = default;
  Hands(const Hands&) = delete;
  ~Hands();

  void Hold(const std::set<std::string>& keys);  // these and no others
  bool WalkTo(float x, float nearEnough);        // true once the player stands there
  void Tap(Vec2 pixel) { Swipe(pixel, pixel); }
  void Swipe(Vec2 from, Vec2 to);
  bool Tap(std::string_view control);  // by its name; false while it can't be touched
  bool Continue();                     // once a frame: moves the finger on, and waits a moment after it; false: idle

 private:
  std::set<std::string> held_;
  Vec2 from_, to_;
  std::optional<int> touchFrames_;
  float lastX_ = 0;
  int stuckFrames_ = 0;
};

// Teaches walks a step that looks at the game whenever its hands are free. It fails when the player falls.
using Errand = Walk::Progress (*)(const std::vector<std::string>& words, Hands& hands);
bool TeachErrand(const std::string& verb, Errand errand);

bool CanPlay();  // nothing loads, and no journey is under way

// Reads a story that has come unasked, takes the day's gift, puts off who asks first. False when nothing is in the way.
bool DealWithInterruption(Hands& hands);
