#pragma once
#include <algorithm>
#include <vector>

#include "engine/pictures/picture_file.h"

// A drawing as pixels, multiplied by their opacity.
struct Pixels {
  int width = 0, height = 0;
  std::vector<uint32_t> colors;
  // Beyond the edge the drawing goes on as it ends, so that tiles join without a seam.
  uint32_t At(int x, int y) const {
    return colors[static_cast<size_t>(std::clamp(y, 0, height - 1) * width + std::clamp(x, 0, width - 1))];
  }
};

// What holds anything, in few upright parts that don't overlap.
std::vector<Patch> CutPatches(const StoredPicture& s, const Pixels& p);
// How much of its sides can be cut off slantwise at all four corners without losing anything, as a share.
float EmptyCorner(const StoredPicture& s, const Pixels& p);
// The same in parts with slanted sides, each given by its upper and its lower edge: beams and glows lie in few of them.
// None where upright parts do as well.
std::vector<Patch> FindHull(const StoredPicture& s, const Pixels& p, int leastArea);
// The largest parts through which nothing shows. They overlap, so that their edges leave no gaps.
std::vector<Patch> FindSolids(const StoredPicture& s, const Pixels& p);
