#include "engine/drawing/light.h"

#include "engine/drawing/night.h"
#include "engine/objects/class_table.h"
#include "engine/time/clock.h"

DESCRIBE(Light, Component) { FIELDS(Image, Range, Tint, Intensity, Glow, Flicker) }

namespace {
constexpr float kShrink = 5;       // screen pixels to one of the map
constexpr float kGlowSize = 0.5f;  // of the light's range

Color top, bottom;
Painter::TargetId map = 0;
Vec2 mapSize;
TextureId roundLight = 0;

// Bright in a small middle, then fading in three steps, as lamps do in haze.
TextureId makeRoundLight() {
  constexpr int kSide = 128;
  std::vector<unsigned char> pixels(kSide * kSide);
  auto strength = [](float r) {
    if (r < 0.2f) return 1 - r * 2;
    if (r < 0.6f) return 0.8f - r;
    return std::max(0.0f, 0.5f - r / 2);
  };
  for (int y = 0; y < kSide; ++y)
    for (int x = 0; x < kSide; ++x) {
      const Vec2 fromMiddle{(static_cast<float>(x) + 0.5f) / kSide * 2 - 1,
                            (static_cast<float>(y) + 0.5f) / kSide * 2 - 1};
      pixels[static_cast<size_t>(y * kSide + x)] = static_cast<unsigned char>(strength(fromMiddle.Length()) * 255);
    }
  const TextureId texture = Painter::MakeTexture(kSide, kSide, true);
  Painter::UpdateTexture(texture, 0, 0, kSide, kSide, pixels.data());
  return texture;
}

// From 0 to 1 and back, never in step with another lamp.
float flickering(const Light& light) {
  if (light.Flicker <= 0) return 1;
  const float t = static_cast<float>(Clock::Now()) * 7 + light.object().Position().x * 3.7f;
  return 1 - light.Flicker * (0.5f + 0.3f * std::sin(t) + 0.2f * std::sin(t * 2.7f));
}

void drawLight(const Light& light, const WorldView& view, float size, float strength) {
  const Vec3 at = light.object().Position();
  const float reach = light.Range * size * view.Scale(at.z);
  const Vec2 middle = view.ToPixels(at);
  if (reach <= 0 || middle.x < -reach || middle.y < -reach || middle.x > view.size.x + reach ||
      middle.y > view.size.y + reach)
    return;
  const Vec2 low = middle - Vec2{reach, reach}, high = middle + Vec2{reach, reach};
  const Color color = light.Tint.WithAlpha(light.Tint.a * strength * flickering(light));
  if (light.Image)
    Painter::Draw(light.Image, {low, {high.x, low.y}, high, {low.x, high.y}}, color, Paint::Add);
  else
    Painter::Quad(roundLight, {{{low, {0, 0}}, {{high.x, low.y}, {1, 0}}, {high, {1, 1}}, {{low.x, high.y}, {0, 1}}}},
                  color, Paint::Add);
}

template <class Use>
void eachLight(Use use) {
  for (const Component* c : ClassOf<Light>().Live()) use(*static_cast<const Light*>(c));
}
}  // namespace

void Darkness::Set(Color atTop, Color atBottom) {
  top = atTop;
  bottom = atBottom;
}
Color Darkness::Top() { return top; }

bool Night::IsDark() { return top.WithAlpha(1) != Colors::White || bottom.WithAlpha(1) != Colors::White; }

static void FitMap(Vec2 screen) {
  const Vec2 fitting{std::ceil(screen.x / kShrink), std::ceil(screen.y / kShrink)};
  if (map && fitting == mapSize) return;
  Painter::FreeTarget(map);
  mapSize = fitting;
  map = Painter::MakeTarget(static_cast<int>(mapSize.x), static_cast<int>(mapSize.y));
  if (!roundLight) roundLight = makeRoundLight();
}

TextureId Night::DrawMap(const WorldView& screen) {
  FitMap(screen.size);
  WorldView view = screen;
  view.size = mapSize;
  view.middle = screen.middle / kShrink;
  view.focal = screen.focal / kShrink;

  Painter::Begin(map);
  constexpr float kShare = 1 / Painter::kMostLight;
  Painter::Vertex* v = Painter::Add(0, Paint::Normal, 1);
  const Vec2 at[4] = {{0, 0}, {mapSize.x, 0}, mapSize, {0, mapSize.y}};
  for (int i = 0; i < 4; ++i) {
    const Color c = i < 2 ? bottom : top;
    v[i] = {at[i], {}, Painter::Pack({c.r * kShare, c.g * kShare, c.b * kShare}), 0};
  }
  eachLight([&](const Light& light) { drawLight(light, view, 1, light.Intensity * kShare); });
  Painter::End();
  return Painter::TextureOf(map);
}

void Night::AddGlow(const WorldView& view) {
  const float darkness = std::min(1.0f, 2 * (1 - (top.r + top.g + top.b) / 3));
  eachLight([&](const Light& light) { drawLight(light, view, kGlowSize, light.Glow * darkness); });
}

void Night::Stop() {
  Painter::FreeTarget(map);
  Painter::FreeTexture(roundLight);
  map = roundLight = 0;
}
