#include "engine/base/color.h"

#include <charconv>
#include <cmath>
#include <utility>

#include "engine/base/texts.h"

namespace {
constexpr std::pair<std::string_view, Color> kNames[] = {
    {"white", Colors::White},
    {"black", Colors::Black},
    {"clear", Colors::Clear},
    {"red", Colors::Red},
    {"green", Colors::Green},
    {"blue", Colors::Blue},
    {"yellow", Colors::Yellow},
    {"grey", Colors::Grey},
    {"gray", Colors::Grey},
    {"orange", {1, 0.647f, 0}},
    {"purple", {0.627f, 0.125f, 0.941f}},
    {"magenta", {1, 0, 1}},
    {"cyan", {0, 1, 1}},
    {"lime", {0, 1, 0}},
    {"pink", {1, 0.753f, 0.796f}},
    {"brown", {0.647f, 0.165f, 0.165f}},
    {"silver", {0.753f, 0.753f, 0.753f}},
    {"maroon", {0.502f, 0, 0}},
    {"olive", {0.502f, 0.502f, 0}},
    {"navy", {0, 0, 0.502f}},
    {"teal", {0, 0.502f, 0.502f}},
    {"lightblue", {0.678f, 0.847f, 0.902f}},
    {"darkblue", {0, 0, 0.627f}},
};

int byteOf(float part) { return static_cast<int>(std::lround(std::min(std::max(part, 0.0f), 1.0f) * 255)); }
}  // namespace

std::optional<Color> Color::Parse(std::string_view text) {
  if (!text.starts_with('#')) {
    std::string name = Texts::Lower(text);
    for (const auto& [known, color] : kNames)
      if (known == name) return color;
    return {};
  }
  text.remove_prefix(1);
  unsigned bits = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
  if ((text.size() != 6 && text.size() != 8) || error != std::errc{} || end != text.data() + text.size()) return {};
  if (text.size() == 6) bits = bits << 8 | 0xff;
  auto part = [&](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

std::string Color::Hex() const {
  std::string text;
  for (int part : {byteOf(r), byteOf(g), byteOf(b)}) {
    text += "0123456789ABCDEF"[part >> 4];
    text += "0123456789ABCDEF"[part & 15];
  }
  return text;
}
