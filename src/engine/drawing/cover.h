#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "engine/base/vec.h"

// Which parts of a picture are hidden behind what has been drawn in front of them, kept in small cells. Things are
// asked for and added from front to back; what is left out of those behind never costs the graphics chip anything.
class Cover {
 public:
  void Begin(Vec2 pixels);
  void Add(const Box& solid);  // nothing behind it shows

  // What can still be seen of a box: itself, some upright parts of it, or nothing.
  void SeenOf(const Box& box, std::vector<Box>& parts) const;

 private:
  static constexpr int kColumns = 320, kRows = 180;

  struct Cells {  // of a row, a bit each
    std::array<uint64_t, kColumns / 64> bits{};
    static Cells Between(int from, int below);
    int Count() const;
    int Next(int from, bool isSet) const;  // the first such from there on, or the end
  };

  void hide(float low, float high, int fromColumn, int belowColumn);
  void hideBorder(const Box& left, const Box& right);

  std::array<Cells, kRows> hidden_{};
  std::vector<Box> wide_;  // what was added and is wide
  Vec2 cell_;
};
