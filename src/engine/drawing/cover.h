#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/vec.h"

// Which parts of a picture are hidden behind what has been drawn in front of them, kept in small cells. Things are
// asked for and added from front to back; what is left out of those behind never costs the graphics chip anything.
class Cover {
 public:
  void Begin(Vec2 pixels);
  void Add(const Box& solid);  // nothing behind it shows

  // What can still be seen of some boxes: upright parts of what lies around them, or nothing. A single one of which all
  // is seen stays as it is.
  void SeenOf(std::span<const Box> boxes, std::vector<Box>& parts);

 private:
  static constexpr int kColumns = 320, kRows = 180;

  struct Cells {  // of a row, a bit each
    std::array<uint64_t, kColumns / 64> bits{};
    static Cells Between(int from, int below);
    int Count() const;
    int Next(int from, bool isSet) const;  // the first such from there on, or the end
  };

  struct Area {  // cells, and how many of them need no drawing
    int left, right, bottom, top, air;
    bool Meets(int from, int below) const { return left < below && from < right; }
  };

  void want(const Box& box);
  void addRun(int row, int from, int& below);
  bool grow(Area& area, int row, int from, int below) const;
  void hide(float low, float high, int fromColumn, int belowColumn);
  void hideBorder(const Box& left, const Box& right);

  std::array<Cells, kRows> hidden_{};
  std::vector<Box> wide_;  // what was added and is wide
  std::array<Cells, kRows> seen_{};
  std::vector<Area> growing_, grown_;  // of what is seen: those that reach the present row, and the others
  Vec2 cell_;
};
