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
  for (const Box& other : wide_) {
    hideBorder(solid, other);
    hideBorder(other, solid);
  }
  wide_.push_back(solid);
}

// The cells on the border of two that meet are hidden by both together.
void Cover::hideBorder(const Box& left, const Box& right) {
  constexpr float kJoined = 0.05f;  // pixels
  if (std::abs(left.Max().x - right.min.x) > kJoined) return;
  const int column = static_cast<int>(std::floor(right.min.x / cell_.x));
  hide(std::max(left.min.y, right.min.y), std::min(left.Max().y, right.Max().y), column, column + 1);
}

void Cover::hide(float low, float high, int fromColumn, int belowColumn) {
  const int left = std::clamp(fromColumn, 0, kColumns), right = std::clamp(belowColumn, 0, kColumns);
  const int top = std::clamp(static_cast<int>(std::floor(high / cell_.y)), 0, kRows);
  if (left >= right) return;
  const Cells columns = Cells::Between(left, right);
  for (int y = std::clamp(static_cast<int>(std::ceil(low / cell_.y)), 0, kRows); y < top; ++y)
    for (size_t word = 0; word < columns.bits.size(); ++word)
      hidden_[static_cast<size_t>(y)].bits[word] |= columns.bits[word];
}

// Rows that show nearly the same are taken together: an edge between two parts costs about half as many cells as it is
// long.
void Cover::SeenOf(const Box& box, std::vector<Box>& parts) const {
  constexpr int kLeastSpare = 4;  // cells
  parts.clear();
  const Box view = box.Shared({{0, 0}, {cell_.x * kColumns, cell_.y * kRows}});
  if (view.size.x <= 0 || view.size.y <= 0) return;
  const int left = static_cast<int>(view.min.x / cell_.x), bottom = static_cast<int>(view.min.y / cell_.y);
  const int right = std::min(static_cast<int>(std::ceil(view.Max().x / cell_.x)), kColumns);
  const int top = std::min(static_cast<int>(std::ceil(view.Max().y / cell_.y)), kRows);
  const Cells all = Cells::Between(left, right);

  auto take = [&](int from, int below, const Cells& seen) {
    for (int start = seen.Next(0, true), end; start < kColumns; start = seen.Next(end, true)) {
      end = seen.Next(start, false);
      const Vec2 low{static_cast<float>(start) * cell_.x, static_cast<float>(from) * cell_.y};
      const Vec2 high{static_cast<float>(end) * cell_.x, static_cast<float>(below) * cell_.y};
      parts.push_back(view.Shared({low, high - low}));
    }
  };
  Cells band;
  int since = bottom, filled = 0;
  for (int y = bottom; y < top; ++y) {
    Cells seen, joined;
    for (size_t word = 0; word < seen.bits.size(); ++word) {
      seen.bits[word] = all.bits[word] & ~hidden_[static_cast<size_t>(y)].bits[word];
      joined.bits[word] = band.bits[word] | seen.bits[word];
    }
    const int own = seen.Count(), with = filled + own;
    const int width = joined.Count(), spare = std::max(kLeastSpare, width / 2);
    if (y > since && (y + 1 - since) * width - with > spare) {
      take(since, y, band);
      since = y;
      band = seen;
      filled = own;
    } else {
      band = joined;
      filled = with;
    }
  }
  take(since, top, band);
  if (parts.size() == 1 && parts[0] == view) parts[0] = box;
}
