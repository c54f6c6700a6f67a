#pragma once
#include <optional>
#include <string>
#include <string_view>

// A colour with opacity, each part from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr Color() = default;
  constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
  constexpr bool operator==(const Color&) const = default;

  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }

  // "#rrggbb", "#rrggbbaa" or a name ("red", "yellow", "grey", ...).
  static std::optional<Color> Parse(std::string_view text);
  std::string Hex() const;  // "RRGGBB", without opacity
};
constexpr Color Lerp(Color a, Color b, float t) {
  t = t < 0 ? 0 : t > 1 ? 1 : t;
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

namespace Colors {
inline constexpr Color White{1, 1, 1}, Black{0, 0, 0}, Clear{0, 0, 0, 0}, Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1},
    Yellow{1, 0.92f, 0.016f}, Grey{0.5f, 0.5f, 0.5f};
}
