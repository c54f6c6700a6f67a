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
  __extension__ using Cells = unsigned __int128;  // of a row, a bit each
  static constexpr int kColumns = 128, kRows = 96;

  static Cells between(int from, int below);
  static int first(Cells cells);  // of those that are set
  static int count(Cells cells);

  std::array<Cells, kRows> hidden_{};
  Vec2 cell_;
};
