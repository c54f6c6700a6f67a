#pragma once
#include <string>
#include <string_view>
#include <utility>

#include "core/quorvel.h"

// Holds the waiting overlay up while it exists, so that no way out of a step leaves the player locked behind it.
class Waiting {
 public:
  explicit Waiting(std::string_view id, bool clickable = false, Color wheel = Colors::White) : id_(id) {
    Quorvel.StartWaiting(wheel, id, clickable);
  }
  ~Waiting() { Release(); }
  Waiting(const Waiting&) = delete;
  Waiting& operator=(const Waiting&) = delete;

  void Release() {
    if (!id_.empty()) Quorvel.StopWaiting(std::exchange(id_, ""));
  }

 private:
  std::string id_;
};
