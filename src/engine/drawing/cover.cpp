#include "engine/drawing/cover.h"

#include <bit>

Cover::Cells Cover::between(int from, int below) {
  if (from >= below) return 0;
  const int number = below - from;
  return (number == kColumns ? ~Cells{0} : (Cells{1} << number) - 1) << from;
}

int Cover::first(Cells cells) {
  const uint64_t low = static_cast<uint64_t>(cells);
  return low ? std::countr_zero(low) : 64 + std::countr_zero(static_cast<uint64_t>(cells >> 64));
}

int Cover::count(Cells cells) {
  return std::popcount(static_cast<uint64_t>(cells)) + std::popcount(static_cast<uint64_t>(cells >> 64));
}

void Cover::Begin(Vec2 pixels) {
  cell_ = {pixels.x / kColumns, pixels.y / kRows};
  hidden_.fill(0);
}

void Cover::Add(const Box& solid) {
  const Vec2 low = solid.min, high = solid.Max();
  const int left = std::clamp(static_cast<int>(std::ceil(low.x / cell_.x)), 0, kColumns);
  const int right = std::clamp(static_cast<int>(std::floor(high.x / cell_.x)), 0, kColumns);
  const int top = std::clamp(static_cast<int>(std::floor(high.y / cell_.y)), 0, kRows);
  const Cells columns = between(left, right);
  for (int y = std::clamp(static_cast<int>(std::ceil(low.y / cell_.y)), 0, kRows); columns && y < top; ++y)
    hidden_[static_cast<size_t>(y)] |= columns;
}

// Rows that show nearly the same are taken together: few parts cost less than a few cells too many.
void Cover::SeenOf(const Box& box, std::vector<Box>& parts) const {
  constexpr int kSpare = 3;  // cells
  parts.clear();
  const Box view = box.Shared({{0, 0}, {cell_.x * kColumns, cell_.y * kRows}});
  if (view.size.x <= 0 || view.size.y <= 0) return;
  const int left = static_cast<int>(view.min.x / cell_.x), bottom = static_cast<int>(view.min.y / cell_.y);
  const int right = std::min(static_cast<int>(std::ceil(view.Max().x / cell_.x)), kColumns);
  const int top = std::min(static_cast<int>(std::ceil(view.Max().y / cell_.y)), kRows);
  const Cells all = between(left, right);

  auto take = [&](int from, int below, Cells seen) {
    while (seen) {
      const int start = first(seen), hole = ~(seen >> start) ? first(~(seen >> start)) : kColumns;
      const int end = std::min(start + hole, kColumns);
      const Vec2 low{static_cast<float>(start) * cell_.x, static_cast<float>(from) * cell_.y};
      const Vec2 high{static_cast<float>(end) * cell_.x, static_cast<float>(below) * cell_.y};
      parts.push_back(view.Shared({low, high - low}));
      seen &= ~between(start, end);
    }
  };
  Cells band = 0;
  int since = bottom, filled = 0;
  for (int y = bottom; y < top; ++y) {
    const Cells seen = all & ~hidden_[static_cast<size_t>(y)], joined = band | seen;
    const int with = filled + count(seen);
    if (y > since && (y + 1 - since) * count(joined) - with > kSpare) {
      take(since, y, band);
      since = y;
      band = seen;
      filled = count(seen);
    } else {
      band = joined;
      filled = with;
    }
  }
  take(since, top, band);
  if (parts.size() == 1 && parts[0] == view) parts[0] = box;
}
