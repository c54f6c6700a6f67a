#pragma once
#include <array>

#include "engine/base/vec.h"

// Sums for what is thrown and shot.
namespace Trajectory {
using Vec4 = std::array<float, 4>;

using ::Dot;
constexpr float Dot(Vec3 l, Vec3 r) { return l.x * r.x + l.y * r.y + l.z * r.z; }
float Dot(const Vec4& l, const Vec4& r);

// From r to l, of length 1; zero where they are the same point.
Vec2 Direction(Vec2 l, Vec2 r);
Vec3 Direction(Vec3 l, Vec3 r);
Vec4 Direction(const Vec4& l, const Vec4& r);

constexpr Vec2 XY(Vec3 v) { return {v.x, v.y}; }
constexpr Vec2 YZ(Vec3 v) { return {v.y, v.z}; }
constexpr Vec2 XZ(Vec3 v) { return {v.x, v.z}; }
}  // namespace Trajectory
