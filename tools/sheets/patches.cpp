#include "patches.h"

namespace {
// From where to where anything shows in some rows, wherever there is a wide gap between.
std::vector<std::pair<int, int>> spans(const Pixels& p, int fromRow, int toRow, int gap) {
  std::vector<bool> shows(static_cast<size_t>(p.width));
  for (int y = fromRow; y < toRow; ++y)
    for (int x = 0; x < p.width; ++x)
      if (p.colors[static_cast<size_t>(y * p.width + x)]) shows[static_cast<size_t>(x)] = true;
  std::vector<std::pair<int, int>> found;
  for (int x = 0; x < p.width; ++x) {
    if (!shows[static_cast<size_t>(x)]) continue;
    if (found.empty() || x - found.back().second >= gap) found.emplace_back(x, x);
    found.back().second = x + 1;
  }
  return found;
}

// Row by row; a patch grows downward while that brings in less air than another edge costs, for along edges graphics
// chips work on whole blocks. No two may touch: what is drawn twice shows.
class PatchCutter {
 public:
  explicit PatchCutter(float scale) : little_(30 * scale * scale), edge_(10 * scale) {}
  static std::vector<Patch> Cut(const StoredPicture& s, const Pixels& p) {
    constexpr float kWorthIt = 100, kStep = 3, kGap = 12;  // drawing units, which are what a screen sees
    if (std::min(s.columns, s.rows) < kWorthIt * s.scale) return {{0, 0, s.columns, s.rows}};
    const int step = std::max(1, static_cast<int>(kStep * s.scale)), gap = static_cast<int>(kGap * s.scale);
    PatchCutter cutter(s.scale);
    for (int y = 0; y < s.rows; y += step) {
      const int bottom = std::min<int>(s.rows, y + step);
      std::vector<Area> row;
      const int above = std::max(0, s.y + y - 1), below = std::min(p.height, s.y + bottom + 1);  // edges are soft
      for (const auto& [from, to] : spans(p, above, below, gap)) row.push_back({from - s.x, y, to - s.x, bottom});
      cutter.addRow(row);
    }
    std::vector<Patch> patches;
    for (const Area& a : cutter.areas_)
      patches.push_back({static_cast<uint16_t>(a.left), static_cast<uint16_t>(a.top),
                         static_cast<uint16_t>(a.right - a.left), static_cast<uint16_t>(a.bottom - a.top)});
    return patches;
  }

 private:
  struct Area {
    int left, top, right, bottom;
    int Width() const { return right - left; }
    int Size() const { return Width() * (bottom - top); }
    bool Touches(const Area& o) const { return left <= o.right && o.left <= right && top < o.bottom && o.top < bottom; }
  };

  void addRow(const std::vector<Area>& row) {
    const size_t before = areas_.size();
    for (const Area& fresh : row) {
      bool isTaken = false;
      for (size_t i = 0; i < before && !isTaken; ++i) {
        const Area& above = areas_[i];
        const Area grown{std::min(above.left, fresh.left), above.top, std::max(above.right, fresh.right), fresh.bottom};
        const int air = grown.Size() - above.Size() - fresh.Size();
        const int shared = above.Width() + fresh.Width() - grown.Width();
        isTaken = above.bottom == fresh.top &&
                  static_cast<float>(air) <= little_ + edge_ * static_cast<float>(shared) &&
                  isFree(grown, i, row, fresh);
        if (isTaken) areas_[i] = grown;
      }
      if (!isTaken) areas_.push_back(fresh);
    }
  }
  bool isFree(const Area& grown, size_t self, const std::vector<Area>& row, const Area& fresh) const {
    for (size_t i = 0; i < areas_.size(); ++i)
      if (i != self && grown.Touches(areas_[i])) return false;
    return std::none_of(row.begin(), row.end(),
                        [&](const Area& a) { return a.left != fresh.left && grown.Touches(a); });
  }

  const float little_, edge_;  // pixels of air: always, and for each pixel of an edge that goes
  std::vector<Area> areas_;
};

// Cells of a drawing that nothing shines through, and the rectangles they make.
class SolidFinder {
 public:
  SolidFinder(const StoredPicture& s, const Pixels& p)
      : cell_(std::max(2, static_cast<int>(3 * s.scale))),
        end_{s.columns, s.rows},
        columns_((s.columns + cell_ - 1) / cell_),
        rows_((s.rows + cell_ - 1) / cell_) {
    for (int y = 0; y < rows_; ++y)
      for (int x = 0; x < columns_; ++x) open_.push_back(isSolid(p, s.x + x * cell_, s.y + y * cell_));
    solid_ = open_;
  }

  // Again and again the one that holds most of what no other holds yet.
  std::vector<Patch> Find() {
    constexpr int kMost = 300, kWorthIt = 12;  // rectangles; cells
    std::vector<Patch> found;
    for (Area best; found.size() < kMost && (best = largest()).fresh >= kWorthIt;) {
      const int left = best.left * cell_, top = best.top * cell_;
      const int right = std::min(best.right * cell_, end_.first), bottom = std::min(best.bottom * cell_, end_.second);
      found.push_back({static_cast<uint16_t>(left), static_cast<uint16_t>(top), static_cast<uint16_t>(right - left),
                       static_cast<uint16_t>(bottom - top)});
      for (int y = best.top; y < best.bottom; ++y)
        std::fill_n(open_.begin() + y * columns_ + best.left, best.right - best.left, false);
    }
    return found;
  }

 private:
  struct Area {
    int left = 0, top = 0, right = 0, bottom = 0, fresh = 0;
  };

  // With what lies around it: drawn smaller, a pixel takes from its neighbours.
  bool isSolid(const Pixels& p, int left, int top) const {
    constexpr int kAround = 3;
    for (int y = top - kAround; y < top + cell_ + kAround; ++y)
      for (int x = left - kAround; x < left + cell_ + kAround; ++x)
        if (p.At(x, y) >> 24 != 255) return false;
    return true;
  }

  // Every rectangle that can't grow ends at some row below a column that stops it; each is looked at once.
  Area largest() const {
    std::vector<int> sums(static_cast<size_t>((columns_ + 1) * (rows_ + 1)));  // open cells above and to the left
    auto sum = [&](int x, int y) -> int& { return sums[static_cast<size_t>(y * (columns_ + 1) + x)]; };
    for (int y = 0; y < rows_; ++y)
      for (int x = 0; x < columns_; ++x)
        sum(x + 1, y + 1) = sum(x, y + 1) + sum(x + 1, y) - sum(x, y) + open_[static_cast<size_t>(y * columns_ + x)];
    Area best;
    std::vector<int> heights(static_cast<size_t>(columns_ + 1));
    std::vector<std::pair<int, int>> rising;  // since which column, how high
    for (int y = 0; y < rows_; ++y) {
      rising.clear();
      for (int x = 0; x <= columns_; ++x) {
        int& height = heights[static_cast<size_t>(x)];
        height = x < columns_ && solid_[static_cast<size_t>(y * columns_ + x)] ? height + 1 : 0;
        int since = x;
        for (; !rising.empty() && rising.back().second >= height; rising.pop_back()) {
          since = rising.back().first;
          const int top = y + 1 - rising.back().second;
          const int fresh = sum(x, y + 1) - sum(since, y + 1) - sum(x, top) + sum(since, top);
          if (fresh > best.fresh) best = {since, top, x, y + 1, fresh};
        }
        if (height) rising.emplace_back(since, height);
      }
    }
    return best;
  }

  int cell_;                 // pixels
  std::pair<int, int> end_;  // pixels
  int columns_, rows_;
  std::vector<bool> solid_, open_;  // open: in none of those found yet
};
}  // namespace

float EmptyCorner(const StoredPicture& s, const Pixels& p) {
  constexpr int kSoft = 2;  // pixels around what shows, for it may be drawn smaller
  float least = 0.5f;
  for (int y = 0; y < s.rows; ++y)
    for (int x = 0; x < s.columns; ++x) {
      const int across = std::min(x, s.columns - 1 - x) - kSoft, up = std::min(y, s.rows - 1 - y) - kSoft;
      const float share = static_cast<float>(across) / static_cast<float>(s.columns) +
                          static_cast<float>(up) / static_cast<float>(s.rows);
      if (share < least && p.At(s.x + x, s.y + y)) least = share;
    }
  return std::max(0.0f, least);
}

std::vector<Patch> CutPatches(const StoredPicture& s, const Pixels& p) { return PatchCutter::Cut(s, p); }
std::vector<Patch> FindSolids(const StoredPicture& s, const Pixels& p) { return SolidFinder(s, p).Find(); }
