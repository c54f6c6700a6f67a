#include "engine/drawing/mist.h"

#include <algorithm>

#include "engine/drawing/camera.h"

DESCRIBE(Mist, Drawn) {}

namespace {
constexpr float kBelow = 0.37f, kMiddle = 0.08f, kAbove = 1.12f;  // of its object, in its units
constexpr float kDensity = 0.8f;
constexpr float kBlock = 4;  // pixels that renderers work on together, so cuts had better lie between them
}  // namespace

Box Mist::Bounds() const {
  const Ref<Camera> camera = Camera::Main();
  return camera ? camera->View(object().Depth()) : Box{};
}

void Haze::Clear() {
  veils_.clear();
  bends_.clear();
}

void Haze::Add(const Mist& mist, const WorldView& view) {
  const Object& o = mist.object();
  const float y = view.ToPixels(o.Position()).y, unit = view.Scale(o.Depth()) * o.WorldMatrix().d;
  if (unit <= 0 || mist.Tint.a <= 0) return;
  const OneVeil veil{y - kBelow * unit, y + kMiddle * unit, y + kAbove * unit, mist.Tint};
  veils_.push_back(veil);
  for (float bend : {veil.bottom, veil.middle, veil.top}) bends_.push_back(std::round(bend / kBlock) * kBlock);
  std::ranges::sort(bends_);
}

void Haze::Veil(const Quad& quad, bool hasPicture, std::vector<Quad>& into) const {
  const size_t first = into.size();
  float low = std::min(quad[0].at.y, quad[3].at.y);
  const float high = std::max(quad[0].at.y, quad[3].at.y);
  if (IsLevel(quad))
    for (float bend : bends_) {
      if (bend <= low || bend >= high) continue;
      into.push_back(BandOf(quad, low, bend));
      low = bend;
    }
  into.push_back(into.size() == first ? quad : BandOf(quad, low, high));
  for (size_t i = first; i < into.size(); ++i)
    for (Painter::Vertex& vertex : into[i]) tint(vertex, hasPicture);
}

void Haze::tint(Painter::Vertex& v, bool hasPicture) const {
  float kept = 1;
  std::array<float, 3> veiled{};
  for (const OneVeil& veil : veils_) {
    const float side = v.at.y > veil.middle ? veil.top : veil.bottom;
    const float share = std::max(0.0f, (side - v.at.y) / (side - veil.middle)) * kDensity * veil.color.a;
    veiled[0] += kept * share * veil.color.r;
    veiled[1] += kept * share * veil.color.g;
    veiled[2] += kept * share * veil.color.b;
    kept *= 1 - share;
  }
  uint32_t own = v.color & 0xff000000, haze = 0;
  for (int shift = 0; const float part : veiled) {
    const float plain = static_cast<float>(v.color >> shift & 0xff) * kept;
    own |= static_cast<uint32_t>(plain + (hasPicture ? 0 : part * 255) + 0.5f) << shift;
    haze |= static_cast<uint32_t>(part * 255 + 0.5f) << shift;
    shift += 8;
  }
  v.color = own;
  if (hasPicture) v.kind = haze | v.kind << 24;  // what only adds light goes on to
}
