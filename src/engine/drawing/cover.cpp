#include "engine/drawing/cover.h"

#include <algorithm>
#include <bit>

Cover::Cells Cover::Cells::Between(int from, int below) {
  Cells cells;
  for (int word = from / 64; word * 64 < below; ++word) {
    const int first = std::max(from - word * 64, 0), end = std::min(below - word * 64, 64);
    if (first < end) cells.bits[static_cast<size_t>(word)] = ~uint64_t{0} >> (64 - (end - first)) << first;
  }
  return cells;
}

int Cover::Cells::Count() const {
  int count = 0;
  for (uint64_t word : bits) count += std::popcount(word);
  return count;
}

int Cover::Cells::Next(int from, bool isSet) const {
  for (int word = from / 64, skip = from % 64; word < kColumns / 64; ++word, skip = 0) {
    const uint64_t wanted = (isSet ? bits[static_cast<size_t>(word)] : ~bits[static_cast<size_t>(word)]) >> skip
                                                                                                                << skip;
    if (wanted) return word * 64 + std::countr_zero(wanted);
  }
  return kColumns;
}

void Cover::Begin(Vec2 pixels) {
  cell_ = {pixels.x / kColumns, pixels.y / kRows};
  hidden_.fill({});
  wide_.clear();
}

void Cover::Add(const Box& solid) {
  hide(solid.min.y, solid.Max().y, static_cast<int>(std::ceil(solid.min.x / cell_.x)),
       static_cast<int>(std::floor(solid.Max().x / cell_.x)));
  if (solid.size.x < cell_.x * kColumns / 16) return;
  auto isJoined = [](float x, float y) { return std::abs(x - y) < 0.05f; };  // pixels
  for (const Box& other : wide_) {
    if (isJoined(solid.Max().x, other.min.x)) hideBorder(solid, other);
    if (isJoined(other.Max().x, solid.min.x)) hideBorder(other, solid);
  }
  wide_.push_back(solid);
}

// The cells on the border of two that meet are hidden by both together.
void Cover::hideBorder(const Box& left, const Box& right) {
  const int column = static_cast<int>(std::floor(right.min.x / cell_.x));
  hide(std::max(left.min.y, right.min.y), std::min(left.Max().y, right.Max().y), column, column + 1);
}

void Cover::hide(float low, float high, int fromColumn, int belowColumn) {
  const int left = std::clamp(fromColumn, 0, kColumns), right = std::clamp(belowColumn, 0, kColumns);
  const int top = std::clamp(static_cast<int>(std::floor(high / cell_.y)), 0, kRows);
  if (left >= right) return;
  const Cells columns = Cells::Between(left, right);
  for (int y = std::clamp(static_cast<int>(std::ceil(low / cell_.y)), 0, kRows); y < top; ++y)
    for (size_t word = static_cast<size_t>(left) / 64; word * 64 < static_cast<size_t>(right); ++word)
      hidden_[static_cast<size_t>(y)].bits[word] |= columns.bits[word];
}

void Cover::want(const Box& box) {
  const int left = std::clamp(static_cast<int>(std::floor(box.min.x / cell_.x)), 0, kColumns);
  const int right = std::clamp(static_cast<int>(std::ceil(box.Max().x / cell_.x)), 0, kColumns);
  const int bottom = std::clamp(static_cast<int>(std::floor(box.min.y / cell_.y)), 0, kRows);
  const int top = std::clamp(static_cast<int>(std::ceil(box.Max().y / cell_.y)), 0, kRows);
  const Cells columns = Cells::Between(left, right);
  for (size_t y = static_cast<size_t>(bottom); y < static_cast<size_t>(top); ++y)
    for (size_t word = static_cast<size_t>(left) / 64; word * 64 < static_cast<size_t>(right); ++word)
      seen_[y].bits[word] |= columns.bits[word] & ~hidden_[y].bits[word];
}

// An area grows upward while that brings in fewer needless cells than another area costs.
bool Cover::grow(Area& area, int row, int from, int below) const {
  if (area.left == from && area.right == below) {  // that brings in none
    ++area.top;
    return true;
  }
  const int left = std::min(area.left, from), right = std::max(area.right, below);
  Cells needed = Cells::Between(left, right);
  for (size_t word = 0; word < needed.bits.size(); ++word)
    needed.bits[word] &= seen_[static_cast<size_t>(row)].bits[word];
  const int added = (right - left) * (row + 1 - area.bottom) - (area.right - area.left) * (row - area.bottom);
  const int air = area.air + added - needed.Count();
  if (air > (below - from) / 8) return false;
  auto isInTheWay = [&](const Area& o) { return &o != &area && o.Meets(left, right) && o.top > area.bottom; };
  if (std::ranges::any_of(growing_, isInTheWay)) return false;
  if ((left < area.left || right > area.right) && std::ranges::any_of(grown_, isInTheWay)) return false;
  area = {left, right, area.bottom, row + 1, air};
  return true;
}

void Cover::addRun(int row, int from, int& below) {
  for (Area& area : growing_)
    if (area.top == row && area.Meets(from, below) && grow(area, row, from, below)) {
      below = area.right;
      return;
    }
  growing_.push_back({from, below, row, row + 1, 0});
}

void Cover::SeenOf(std::span<const Box> boxes, std::vector<Box>& parts) {
  parts.clear();
  Vec2 low = boxes[0].min, high = boxes[0].Max();
  for (const Box& box : boxes) {
    Widen(low, high, box.min);
    Widen(low, high, box.Max());
  }
  const Box view = Box{low, high - low}.Shared({{0, 0}, {cell_.x * kColumns, cell_.y * kRows}});
  if (view.size.x <= 0 || view.size.y <= 0) return;
  const int bottom = static_cast<int>(view.min.y / cell_.y);
  const int top = std::min(static_cast<int>(std::ceil(view.Max().y / cell_.y)), kRows);
  std::fill(seen_.begin() + bottom, seen_.begin() + top, Cells{});
  for (const Box& box : boxes) want(box);

  growing_.clear();
  grown_.clear();
  for (int y = bottom; y < top; ++y) {
    const Cells& row = seen_[static_cast<size_t>(y)];
    if (y > bottom && row.bits == (&row - 1)->bits && std::ranges::none_of(growing_, &Area::air)) {
      for (Area& area : growing_) ++area.top;  // most rows are like the one below
      continue;
    }
    for (int from = row.Next(0, true), below; from < kColumns; from = row.Next(below, true)) {
      below = row.Next(from, false);
      addRun(y, from, below);
    }
    std::erase_if(growing_, [&](const Area& area) {
      if (area.top > y) return false;
      grown_.push_back(area);
      return true;
    });
  }
  grown_.insert(grown_.end(), growing_.begin(), growing_.end());
  for (const Area& a : grown_) {
    const Vec2 from{static_cast<float>(a.left) * cell_.x, static_cast<float>(a.bottom) * cell_.y};
    const Vec2 to{static_cast<float>(a.right) * cell_.x, static_cast<float>(a.top) * cell_.y};
    parts.push_back(view.Shared({from, to - from}));
  }
  if (boxes.size() == 1 && parts.size() == 1 && parts[0] == view) parts[0] = boxes[0];
}
