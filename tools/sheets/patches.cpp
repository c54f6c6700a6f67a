#include "patches.h"

#include <cmath>
#include <map>

#include "engine/base/vec.h"

namespace {
// From where to where anything shows in some rows, wherever there is a wide gap between.
std::vector<std::pair<int, int>> spans(const Pixels& p, int fromRow, int toRow, int gap, uint32_t faintest = 0) {
  std::vector<bool> shows(static_cast<size_t>(p.width));
  for (int y = fromRow; y < toRow; ++y)
    for (int x = 0; x < p.width; ++x)
      if (p.colors[static_cast<size_t>(y * p.width + x)] >> 24 > faintest) shows[static_cast<size_t>(x)] = true;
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
  explicit PatchCutter(float scale) : little_(8 * scale * scale), edge_(3 * scale) {}
  static std::vector<Patch> Cut(const StoredPicture& s, const Pixels& p) {
    constexpr float kWorthIt = 100, kStep = 3, kGap = 6;  // drawing units, which are what a screen sees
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
    return std::ranges::none_of(row, [&](const Area& a) { return a.left != fresh.left && grown.Touches(a); });
  }

  const float little_, edge_;  // pixels of air: always, and for each pixel of an edge that goes
  std::vector<Area> areas_;
};

// What hangs together, row by row, and the straight lines that hold it from the left and from the right.
class HullFinder {
 public:
  HullFinder(const StoredPicture& s, const Pixels& p)
      : step_(std::max(1, static_cast<int>(3 * s.scale))), columns_(s.columns), rows_(s.rows) {
    constexpr uint32_t kFaint = 4;  // light that nobody sees, of 255
    const int count = (s.rows + step_ - 1) / step_, gap = static_cast<int>(12 * s.scale);
    for (int row = 0; row < count; ++row) {
      const int top = std::max(0, s.y + row * step_ - 1);
      const int bottom = std::min(p.height, s.y + std::min<int>(s.rows, (row + 1) * step_) + 1);
      for (const auto& [from, to] : spans(p, top, bottom, gap, kFaint))
        add(row, static_cast<float>(from - s.x), static_cast<float>(to - s.x));
    }
  }

  std::vector<Patch> Find(int leastArea) const {
    std::vector<Band> bands;
    for (const Blob& blob : blobs_) cut(blob, bands);
    float area = 0;
    for (const Band& b : bands) {
      area += (b.right[0] - b.left[0] + b.right[1] - b.left[1]) / 2 * (b.bottom - b.top);
      for (const Band& o : bands)
        if (&o != &b && Meet(b, o)) return {};
    }
    if (area > 0.85f * static_cast<float>(leastArea)) return {};
    std::vector<Patch> edges;
    for (const Band& b : bands)
      for (size_t i : {0u, 1u}) {
        const int left = std::clamp(static_cast<int>(std::floor(b.left[i])), 0, columns_);
        const int right = std::clamp(static_cast<int>(std::ceil(b.right[i])), left, columns_);
        edges.push_back({static_cast<uint16_t>(left), static_cast<uint16_t>(i ? b.bottom : b.top),
                         static_cast<uint16_t>(right - left), 0});
      }
    return edges;
  }

 private:
  using Point = std::pair<float, float>;  // how far down, and how far to the side
  struct Blob {
    std::map<int, std::pair<float, float>> rows;  // from where to where
  };
  struct Band {
    float top, bottom, left[2], right[2];  // at the top and at the bottom
  };
  struct Line {
    float at, slope;
    float operator()(float y) const { return at + slope * y; }
  };

  void add(int row, float from, float to) {
    Blob fresh{{{row, {from, to}}}};
    std::erase_if(blobs_, [&](const Blob& blob) {  // what it touches becomes one with it
      const bool touches = std::ranges::any_of(blob.rows, [&](const auto& r) {
        return r.first >= row - 1 && r.second.first <= to && from <= r.second.second;
      });
      if (touches)
        for (const auto& [y, span] : blob.rows) {
          auto [at, isNew] = fresh.rows.try_emplace(y, span);
          at->second = {std::min(at->second.first, span.first), std::max(at->second.second, span.second)};
        }
      return touches;
    });
    blobs_.push_back(fresh);
  }

  // The line below some points that comes closest to them at one place.
  static Line under(const std::vector<Point>& points, float y) {
    Line best{-1e9f, 0};
    for (const Point& a : points)
      for (const Point& b : points) {
        if (a.first > y || b.first <= y) continue;
        const float slope = (b.second - a.second) / (b.first - a.first);
        const Line line{a.second - slope * a.first, slope};
        if (line(y) > best(y) &&
            std::ranges::all_of(points, [&](const Point& p) { return p.second >= line(p.first) - 0.01f; }))
          best = line;
      }
    return best;
  }

  static std::vector<Line> around(const std::vector<Point>& points, float top, float bottom, float edge) {
    std::vector<Line> lines{{edge, 0}};
    for (float share : {0.12f, 0.5f, 0.88f}) lines.push_back(under(points, Lerp(top, bottom, share)));
    return lines;
  }

  void cut(const Blob& blob, std::vector<Band>& bands) const {
    const float top = static_cast<float>(blob.rows.begin()->first * step_);
    const float bottom = static_cast<float>(std::min(rows_, (blob.rows.rbegin()->first + 1) * step_));
    std::vector<Point> sides[2];
    for (const auto& [row, span] : blob.rows)
      for (int y : {row * step_, std::min(rows_, (row + 1) * step_)}) {
        sides[0].emplace_back(y, span.first - 1);
        sides[1].emplace_back(y, -span.second - 1);
      }
    const std::vector<Line> lines[2] = {around(sides[0], top, bottom, 0),
                                        around(sides[1], top, bottom, -static_cast<float>(columns_))};
    auto outermost = [&](size_t side, float y) {
      float most = -1e9f;
      for (const Line& line : lines[side]) most = std::max(most, line(y));
      return most;
    };
    std::vector<float> knots;  // where two lines meet
    for (size_t side : {0u, 1u})
      for (const Line& a : lines[side])
        for (const Line& b : lines[side]) {
          const float y = a.slope > b.slope + 0.02f ? (b.at - a.at) / (a.slope - b.slope) : top;
          if (y > top && y < bottom && a(y) > outermost(side, y) - 0.1f) knots.push_back(y);
        }
    std::ranges::sort(knots);
    const float little = (bottom - top) / 40;
    std::vector<float> kept{top};
    for (float y : knots)
      if (y - kept.back() >= little && y <= bottom - little) kept.push_back(std::round(y));
    kept.push_back(bottom);
    float lost[2] = {0, 0};  // by a straight way past a knot that wasn't kept
    for (size_t i = 0; i + 1 < kept.size(); ++i)
      for (float y : knots)
        for (size_t side : {0u, 1u}) {
          if (y <= kept[i] || y >= kept[i + 1]) continue;
          const float share = (y - kept[i]) / (kept[i + 1] - kept[i]);
          const float straight = Lerp(outermost(side, kept[i]), outermost(side, kept[i + 1]), share);
          lost[side] = std::max(lost[side], straight - outermost(side, y));
        }
    for (size_t i = 0; i + 1 < kept.size(); ++i) {
      const float from = kept[i], to = kept[i + 1];
      bands.push_back({from,
                       to,
                       {outermost(0, from) - lost[0], outermost(0, to) - lost[0]},
                       {lost[1] - outermost(1, from), lost[1] - outermost(1, to)}});
    }
  }

  static bool Meet(const Band& a, const Band& b) {
    const float from = std::max(a.top, b.top), to = std::min(a.bottom, b.bottom);
    if (from >= to) return false;
    auto at = [](const Band& band, const float(&side)[2], float y) {
      return Lerp(side[0], side[1], (y - band.top) / (band.bottom - band.top));
    };
    bool isLeft = true, isRight = true;
    for (float y : {from, to}) {
      isLeft &= at(a, a.right, y) < at(b, b.left, y) - 1;
      isRight &= at(b, b.right, y) < at(a, a.left, y) - 1;
    }
    return !isLeft && !isRight;
  }

  int step_, columns_, rows_;
  std::vector<Blob> blobs_;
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
std::vector<Patch> FindHull(const StoredPicture& s, const Pixels& p, int leastArea) {
  return HullFinder(s, p).Find(leastArea);
}
