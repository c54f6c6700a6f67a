#include "core/spare/vectors.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>

float Trajectory::Dot(const Vec4& l, const Vec4& r) { return std::inner_product(l.begin(), l.end(), r.begin(), 0.0f); }

Trajectory::Vec4 Trajectory::Direction(const Vec4& l, const Vec4& r) {
  Vec4 way;
  std::ranges::transform(l, r, way.begin(), std::minus());
  const float length = std::sqrt(Dot(way, way));
  for (float& part : way) part = length > 1e-5f ? part / length : 0;
  return way;
}

Vec3 Trajectory::Direction(Vec3 l, Vec3 r) {
  const Vec4 way = Direction(Vec4{l.x, l.y, l.z}, Vec4{r.x, r.y, r.z});
  return {way[0], way[1], way[2]};
}

Vec2 Trajectory::Direction(Vec2 l, Vec2 r) { return XY(Direction(Vec3(l, 0), Vec3(r, 0))); }
