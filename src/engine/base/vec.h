#pragma once
#include <algorithm>
#include <cmath>

inline constexpr float kPi = 3.14159265f;
inline constexpr float kDegrees = 180.0f / kPi;  // radians to degrees
inline constexpr float kRadians = kPi / 180.0f;  // degrees to radians

// A point or direction in the plane of the world, y up.
struct Vec2 {
  float x = 0, y = 0;

  constexpr Vec2() = default;
  constexpr Vec2(float x, float y) : x(x), y(y) {}

  constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
  constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
  constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  constexpr Vec2& operator*=(float f) { return *this = *this * f; }
  constexpr bool operator==(const Vec2&) const = default;

  float Length() const { return std::sqrt(x * x + y * y); }
  Vec2 Normalized() const {
    float l = Length();
    return l > 1e-5f ? *this / l : Vec2{};
  }
  // The angle of this direction in degrees, 0 = right, counter-clockwise.
  float Angle() const { return std::atan2(y, x) * kDegrees; }
  Vec2 Turned(float degrees) const {
    float c = std::cos(degrees * kRadians), s = std::sin(degrees * kRadians);
    return {x * c - y * s, x * s + y * c};
  }
};
constexpr Vec2 operator*(float f, Vec2 v) { return v * f; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }

// A place in the world: the plane, and z as depth (positive = farther from the camera).
struct Vec3 {
  float x = 0, y = 0, z = 0;

  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

  constexpr Vec2 xy() const { return {x, y}; }
  constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
  constexpr Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
  constexpr Vec3 operator-() const { return {-x, -y, -z}; }
  constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
  constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
  constexpr Vec3& operator*=(float f) { return *this = *this * f; }
  constexpr bool operator==(const Vec3&) const = default;

  float Length() const { return std::sqrt(x * x + y * y + z * z); }
  Vec3 Normalized() const {
    float l = Length();
    return l > 1e-5f ? *this / l : Vec3{};
  }
};
constexpr Vec3 operator*(float f, Vec3 v) { return v * f; }
inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }

// An upright rectangle, given by its lower left corner and its size.
struct Box {
  Vec2 min, size;

  constexpr Vec2 Max() const { return min + size; }
  constexpr Vec2 Center() const { return min + size * 0.5f; }
  constexpr bool Contains(Vec2 p) const {
    return p.x >= min.x && p.y >= min.y && p.x <= min.x + size.x && p.y <= min.y + size.y;
  }
  constexpr bool Overlaps(const Box& o) const {
    return min.x <= o.Max().x && o.min.x <= Max().x && min.y <= o.Max().y && o.min.y <= Max().y;
  }
  constexpr Box Shared(const Box& o) const {  // what lies in both
    Vec2 low{std::max(min.x, o.min.x), std::max(min.y, o.min.y)};
    Vec2 high{std::min(Max().x, o.Max().x), std::min(Max().y, o.Max().y)};
    return {low, {std::max(0.0f, high.x - low.x), std::max(0.0f, high.y - low.y)}};
  }
  constexpr bool operator==(const Box&) const = default;
};

// Moves the corners of an upright box apart until it holds a point, too.
constexpr void Widen(Vec2& low, Vec2& high, Vec2 p) {
  low = {std::min(low.x, p.x), std::min(low.y, p.y)};
  high = {std::max(high.x, p.x), std::max(high.y, p.y)};
}

// Between a and b by t, which is held to 0..1.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }

// The same angle between -180 and 180.
inline float WrapAngle(float degrees) { return std::remainder(degrees, 360.0f); }
// From angle a to angle b on the shorter way.
inline float LerpAngle(float a, float b, float t) { return a + WrapAngle(b - a) * std::clamp(t, 0.0f, 1.0f); }
// value / maximum, and 0 where there is no maximum: bars are drawn before their owner is loaded.
constexpr float Ratio(float value, float maximum) {
  return maximum > 0 ? std::clamp(value / maximum, 0.0f, 1.0f) : 0.0f;
}
