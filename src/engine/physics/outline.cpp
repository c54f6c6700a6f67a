#include "engine/physics/outline.h"

#include <algorithm>
#include <cstddef>

static float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
static float turn(Vec2 a, Vec2 b, Vec2 c) { return cross(b - a, c - b); }  // above 0: to the left

static float area(const std::vector<Vec2>& outline) {
  float twice = 0;
  for (size_t i = 0; i < outline.size(); ++i) twice += cross(outline[i], outline[(i + 1) % outline.size()]);
  return twice / 2;
}

using Outline = std::vector<Vec2>;
using Corners = std::vector<int>;  // corners by their number in the outline, counter-clockwise

// Without corners that lie on each other or on a straight line, and counter-clockwise.
static Outline cleaned(Outline outline) {
  if (area(outline) < 0) std::ranges::reverse(outline);
  for (size_t i = 0; outline.size() >= 3 && i < outline.size();) {
    Vec2 before = outline[(i + outline.size() - 1) % outline.size()], after = outline[(i + 1) % outline.size()];
    bool needless = Distance(outline[i], after) < 0.01f ||
                    std::abs(turn(before, outline[i], after)) < 1e-3f * Distance(before, after);
    if (!needless) {
      ++i;
      continue;
    }
    outline.erase(outline.begin() + static_cast<std::ptrdiff_t>(i));
    i = i > 0 ? i - 1 : 0;
  }
  return outline;
}

static bool inTriangle(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
  return turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0;
}

// Cuts off one corner after the other, that with the shortest cut first: long slivers make bad ground.
static std::vector<Corners> Triangles(const Outline& outline) {
  Corners left(outline.size());
  for (size_t i = 0; i < left.size(); ++i) left[i] = static_cast<int>(i);
  auto at = [&](size_t i) { return outline[static_cast<size_t>(left[i % left.size()])]; };
  auto canCut = [&](size_t i) {
    size_t n = left.size();
    Vec2 a = at(i + n - 1), b = at(i), c = at(i + 1);
    if (turn(a, b, c) <= 0) return false;
    for (size_t k = 2; k < n - 1; ++k) {
      Vec2 p = at(i + k);
      if (p != a && p != b && p != c && inTriangle(p, a, b, c)) return false;
    }
    return true;
  };
  std::vector<Corners> triangles;
  while (left.size() > 3) {
    size_t best = left.size();
    float shortest = 0;
    for (size_t i = 0; i < left.size(); ++i) {
      float cut = Distance(at(i + left.size() - 1), at(i + 1));
      if ((best == left.size() || cut < shortest) && canCut(i)) best = i, shortest = cut;
    }
    if (best == left.size()) return triangles;  // it crosses itself: what could be cut must do
    triangles.push_back({left[(best + left.size() - 1) % left.size()], left[best], left[(best + 1) % left.size()]});
    left.erase(left.begin() + static_cast<std::ptrdiff_t>(best));
  }
  triangles.push_back(left);
  return triangles;
}

static bool isConvex(const Outline& outline, const Corners& piece) {
  auto at = [&](size_t i) { return outline[static_cast<size_t>(piece[i % piece.size()])]; };
  for (size_t i = 0; i < piece.size(); ++i)
    if (turn(at(i), at(i + 1), at(i + 2)) < 0) return false;
  return true;
}

// Both as one, when they share an edge and the whole is convex; else empty.
static Corners joined(const Outline& outline, const Corners& a, const Corners& b, size_t mostCorners) {
  if (a.size() + b.size() - 2 > mostCorners) return {};
  for (size_t i = 0; i < a.size(); ++i)
    for (size_t k = 0; k < b.size(); ++k) {
      if (a[i] != b[(k + 1) % b.size()] || a[(i + 1) % a.size()] != b[k]) continue;
      Corners both;
      for (size_t n = 1; n <= a.size(); ++n) both.push_back(a[(i + n) % a.size()]);
      for (size_t n = 2; n < b.size(); ++n) both.push_back(b[(k + n) % b.size()]);
      return isConvex(outline, both) ? both : Corners{};
    }
  return {};
}

std::vector<std::vector<Vec2>> ConvexPieces(std::vector<Vec2> corners, size_t mostCorners) {
  const Outline outline = cleaned(std::move(corners));
  if (outline.size() < 3) return {};
  std::vector<Corners> pieces = Triangles(outline);
  for (size_t i = 0; i < pieces.size(); ++i)
    for (size_t k = i + 1; k < pieces.size();) {
      Corners both = joined(outline, pieces[i], pieces[k], mostCorners);
      if (both.empty()) {
        ++k;
        continue;
      }
      pieces[i] = std::move(both);
      pieces.erase(pieces.begin() + static_cast<std::ptrdiff_t>(k));
      k = i + 1;
    }
  std::vector<std::vector<Vec2>> result;
  for (const Corners& piece : pieces) {
    std::vector<Vec2> points;
    for (int corner : piece) points.push_back(outline[static_cast<size_t>(corner)]);
    if (area(points) > 1e-5f) result.push_back(std::move(points));
  }
  return result;
}
