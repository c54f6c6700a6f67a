#pragma once
#include <cstddef>
#include <vector>

// Finds room for rectangles on a sheet: each goes where its top ends up lowest. Room isn't given back.
class Skyline {
 public:
  struct Place {
    int x = 0, y = 0;
  };
  Skyline(int width, int height) : width_(width), height_(height), steps_{{0, 0}} {}

  bool Take(int width, int height, Place& place) {
    size_t best = steps_.size();
    int bestTop = height_ + 1;
    for (size_t i = 0; i < steps_.size(); ++i) {
      const int y = levelFor(i, width);
      if (y < 0 || y + height > height_ || y + height >= bestTop) continue;
      best = i;
      bestTop = y + height;
    }
    if (best == steps_.size()) return false;
    place = {steps_[best].x, bestTop - height};
    raise(best, width, bestTop);
    return true;
  }

 private:
  struct Step {
    int x, y;  // from x on, everything up to y is taken
  };

  // The height at which something so wide can lie from this step on, or -1 beyond the edge.
  int levelFor(size_t step, int width) const {
    const int end = steps_[step].x + width;
    if (end > width_) return -1;
    int y = 0;
    for (size_t i = step; i < steps_.size() && steps_[i].x < end; ++i) y = y > steps_[i].y ? y : steps_[i].y;
    return y;
  }

  void raise(size_t step, int width, int top) {
    const int x = steps_[step].x, end = x + width;
    size_t next = step;  // the first step that isn't wholly covered
    while (next < steps_.size() && steps_[next].x < end) ++next;
    const Step rest{end, steps_[next - 1].y};
    const bool uncovers = next == steps_.size() ? end < width_ : steps_[next].x > end;
    steps_.erase(steps_.begin() + static_cast<ptrdiff_t>(step) + 1, steps_.begin() + static_cast<ptrdiff_t>(next));
    steps_[step] = {x, top};
    if (uncovers) steps_.insert(steps_.begin() + static_cast<ptrdiff_t>(step) + 1, rest);
  }

  int width_, height_;
  std::vector<Step> steps_;
};
