#pragma once
#include <array>

#include "engine/drawing/painter_frame.h"

// A finished quad of the world, on its way to the painter.
using Quad = std::array<Painter::Vertex, 4>;

inline bool IsLevel(const Quad& q) {
  return q[0].at.y == q[1].at.y && q[2].at.y == q[3].at.y && q[0].at.y != q[2].at.y;
}

inline uint32_t MixColors(uint32_t a, uint32_t b, float share) {
  if (a == b) return a;
  uint32_t color = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    auto part = [&](uint32_t c) { return static_cast<float>(c >> shift & 0xff); };
    color |= static_cast<uint32_t>(Lerp(part(a), part(b), share) + 0.5f) << shift;
  }
  return color;
}

// What lies between two heights of a level quad, whose sides may be slanted.
inline Quad BandOf(const Quad& whole, float low, float high) {
  auto at = [&](size_t below, size_t above, float y) {
    const Painter::Vertex &a = whole[below], &b = whole[above];
    const float share = (y - a.at.y) / (b.at.y - a.at.y);
    return Painter::Vertex{
        {Lerp(a.at.x, b.at.x, share), y}, Lerp(a.uv, b.uv, share), MixColors(a.color, b.color, share), a.kind};
  };
  if (whole[0].at.y > whole[3].at.y) std::swap(low, high);
  return {at(0, 3, low), at(1, 2, low), at(1, 2, high), at(0, 3, high)};
}
