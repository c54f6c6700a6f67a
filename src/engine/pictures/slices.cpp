#include "engine/pictures/slices.h"

#include <array>

#include "engine/drawing/painter.h"

namespace {
struct Span {
  float from, to;          // in the stretched picture
  float partFrom, partTo;  // in shares of the picture
};

// One direction: border, middle, border. Empty ones are left out.
int cut(float size, float natural, float first, float last, float squeeze, std::array<Span, 3>& spans) {
  if (first + last <= 0) {
    spans[0] = {0, size, 0, 1};
    return 1;
  }
  const float a = first * squeeze, b = size - last * squeeze;
  // Where the borders leave no middle, the line between them is stretched.
  const float line = 0.25f / natural, partB = 1 - last / natural, partA = std::min(first / natural, partB - line);
  int count = 0;
  auto add = [&](float from, float to, float partFrom, float partTo) {
    if (to > from) spans[static_cast<size_t>(count++)] = {from, to, partFrom, partTo};
  };
  add(0, a, 0, partA);
  add(a, b, partA, partB);
  add(b, size, partB, 1);
  return count;
}
}  // namespace

void CutIntoPieces(const Picture& picture, Vec2 size, std::vector<PicturePiece>& pieces) {
  const Picture::Info& info = *picture.info();
  const Vec2 borders{info.left + info.right, info.bottom + info.top};
  const float squeeze = std::min(
      {1.0f, size.x / std::max(borders.x, 1.0f), size.y / std::max(borders.y, 1.0f)});  // corners keep their shape
  std::array<Span, 3> across, up;
  const int columns = cut(size.x, info.size.x, info.left, info.right, squeeze, across);
  const int rows = cut(size.y, info.size.y, info.bottom, info.top, squeeze, up);
  pieces.clear();
  for (int y = 0; y < rows; ++y)
    for (int x = 0; x < columns; ++x) {
      const Span &h = across[static_cast<size_t>(x)], &v = up[static_cast<size_t>(y)];
      pieces.push_back({{{h.from, v.from}, {h.to - h.from, v.to - v.from}},
                        {{h.partFrom, v.partFrom}, {h.partTo - h.partFrom, v.partTo - v.partFrom}}});
    }
}

namespace {
// Cuts every piece to a box, which is measured like one of its two boxes; the other is cut by the same shares.
void crop(std::vector<PicturePiece>& pieces, const Box& kept, Box PicturePiece::*measured, Box PicturePiece::*other) {
  size_t count = 0;
  for (PicturePiece p : pieces) {
    const Box before = p.*measured;
    const Vec2 low{std::max(before.min.x, kept.min.x), std::max(before.min.y, kept.min.y)};
    const Vec2 high{std::min(before.Max().x, kept.Max().x), std::min(before.Max().y, kept.Max().y)};
    if (low.x >= high.x || low.y >= high.y) continue;
    const Vec2 ratio{(p.*other).size.x / before.size.x, (p.*other).size.y / before.size.y};
    p.*measured = {low, high - low};
    p.*other = {(p.*other).min + (low - before.min) * ratio, (high - low) * ratio};
    pieces[count++] = p;
  }
  pieces.resize(count);
}
}  // namespace

void CropPieces(const Box& kept, std::vector<PicturePiece>& pieces) {
  crop(pieces, kept, &PicturePiece::at, &PicturePiece::part);
}
void KeepInk(const Picture& picture, std::vector<PicturePiece>& pieces) {
  crop(pieces, picture.info()->inked, &PicturePiece::part, &PicturePiece::at);
}
