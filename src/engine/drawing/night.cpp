#include "engine/drawing/night.h"

#include <array>
#include <unordered_map>

#include "engine/drawing/light.h"
#include "engine/objects/class_table.h"
#include "engine/pictures/picture_file.h"
#include "engine/pictures/pictures.h"
#include "engine/time/clock.h"

namespace {
constexpr int kRows = 90;          // of the map, however fine the screen
constexpr float kGlowSize = 0.5f;  // of the light's range
Color top, bottom;

// --- how strong a light is across its picture
struct Shape {
  static constexpr int kSide = 64;
  std::array<unsigned char, kSide * kSide> strength{};  // top row first
  Vec2 size{2, 2}, pivot{1, 1};                         // in any unit

  unsigned char& At(int x, int y) { return strength[static_cast<size_t>(y * kSide + x)]; }
  float At(Vec2 share) const {  // from the lower left
    const int x = static_cast<int>(share.x * kSide), y = kSide - 1 - static_cast<int>(share.y * kSide);
    if (share.x < 0 || share.y < 0 || x >= kSide || y < 0) return 0;
    return static_cast<float>(strength[static_cast<size_t>(y * kSide + x)]) / 255;
  }
};

// Bright in a small middle, then fading in three steps, as lamps do in haze.
Shape makeRound() {
  Shape shape;
  auto strength = [](float r) { return r < 0.2f ? 1 - r * 2 : r < 0.6f ? 0.8f - r : std::max(0.0f, 0.5f - r / 2); };
  for (int y = 0; y < Shape::kSide; ++y)
    for (int x = 0; x < Shape::kSide; ++x) {
      const Vec2 at{(static_cast<float>(x) + 0.5f) / Shape::kSide, (static_cast<float>(y) + 0.5f) / Shape::kSide};
      shape.At(x, y) = static_cast<unsigned char>(strength(Distance(at, {0.5f, 0.5f}) * 2) * 255);
    }
  return shape;
}

Shape makeShape(const Picture::Info& info) {
  Shape shape;
  shape.size = info.size;
  shape.pivot = info.pivot;
  if (!info.stored || !info.stored->columns) return shape;
  const StoredPicture& s = *info.stored;
  const Pictures::Pixels pixels = Pictures::Read(info);
  for (int y = 0; y < Shape::kSide; ++y)
    for (int x = 0; x < Shape::kSide; ++x) {
      const int column = static_cast<int>((static_cast<float>(x) + 0.5f) / Shape::kSide * s.width * s.scale) - s.x;
      const int row = static_cast<int>((static_cast<float>(y) + 0.5f) / Shape::kSide * s.height * s.scale) - s.y;
      if (column < 0 || row < 0 || column >= s.columns || row >= s.rows) continue;
      shape.At(x, y) = static_cast<unsigned char>(
          pixels.colors[static_cast<size_t>((row + 1) * (s.columns + 2) + column + 1)] >> 24);
    }
  return shape;
}

const Shape& shapeOf(const Picture& image) {
  static std::unordered_map<const Picture::Info*, Shape> shapes;
  auto found = shapes.find(image.info());
  if (found == shapes.end()) found = shapes.emplace(image.info(), image ? makeShape(*image.info()) : makeRound()).first;
  return found->second;
}

// --- lights as a camera sees them
struct Shine {
  Vec2 at, right, up;  // where its pivot lies, and one unit of its shape, in pixels
  Color color;
  const Shape* shape = nullptr;
  bool fills = false;

  bool operator==(const Shine&) const = default;
  Vec2 Corner(Vec2 share) const {
    const Vec2 p = shape->size * share - shape->pivot;
    return at + right * p.x + up * p.y;
  }
};

// Down by Flicker at most, never in step with another lamp.
float flickering(const Light& light) {
  if (light.Flicker <= 0) return 1;
  const float t = static_cast<float>(Clock::Now()) * 7 + light.object().Position().x * 3.7f;
  return 1 - light.Flicker * (0.5f + 0.3f * std::sin(t) + 0.2f * std::sin(t * 2.7f));
}

bool seeLight(const Light& light, const WorldView& view, float size, float strength, Shine& shine) {
  const Object::Matrix& m = light.object().WorldMatrix();
  const float scale = view.Scale(light.object().Depth()), reach = light.Range * size * scale;
  shine.at = view.ToPixels(light.object().Position());
  const float farthest = reach * 2;
  if (reach <= 0 || strength <= 0 || shine.at.x < -farthest || shine.at.y < -farthest ||
      shine.at.x > view.size.x + farthest || shine.at.y > view.size.y + farthest)
    return false;
  shine.shape = &shapeOf(light.Image);
  const float unit = reach * 2 / std::max(shine.shape->size.x, shine.shape->size.y);
  shine.right = Vec2{m.a, m.b}.Normalized() * unit;
  shine.up = Vec2{m.c, m.d}.Normalized() * unit;
  shine.color = light.Tint.WithAlpha(light.Tint.a * strength * flickering(light));
  shine.fills = light.Fills;
  return true;
}

// --- the map
float howDark() { return 1 - (top.r + top.g + top.b) / 3; }

class LightMap {
 public:
  TextureId Draw(const WorldView& screen) {
    const float shrink = screen.size.y / kRows;
    resize(std::clamp(static_cast<int>(std::round(screen.size.x / shrink)), 1, 2048));
    WorldView view = screen;
    view.size = {static_cast<float>(width_), kRows};
    view.middle = screen.middle / shrink;
    view.focal = screen.focal / shrink;
    const float seen = std::min(1.0f, 8 * howDark());  // nobody sees a lamp in broad daylight
    Content content{top, bottom};
    Shine shine;
    for (const Component* c : ClassOf<Light>().Live())
      if (const Light& light = static_cast<const Light&>(*c); seeLight(light, view, 1, light.Intensity * seen, shine))
        content.shines.push_back(shine);
    if (content == content_) return textures_[next_];  // in a room where nothing stirs
    content_ = std::move(content);
    fill();
    for (const Shine& one : content_.shines) add(one);
    return upload();
  }
  void Free() {
    for (TextureId& t : textures_) {
      Painter::FreeTexture(t);
      t = 0;
    }
    width_ = 0;
    content_ = {};
  }

 private:
  struct Content {  // all that it depends on
    Color top, bottom;
    std::vector<Shine> shines;
    bool operator==(const Content&) const = default;
  };

  void resize(int width) {
    if (width == width_) return;
    Free();
    width_ = width;
    for (TextureId& t : textures_) t = Painter::MakeTexture(width, kRows, false);
    light_.resize(static_cast<size_t>(width * kRows));
    bytes_.resize(light_.size() * 4);
  }

  void fill() {
    for (int y = 0; y < kRows; ++y) {  // the lowest first, as the screen counts
      const Color c = Lerp(bottom, top, (static_cast<float>(y) + 0.5f) / kRows);
      std::fill_n(&light_[static_cast<size_t>(y * width_)], width_, c);
    }
  }

  void add(const Shine& shine) {
    Vec2 low = shine.Corner({0, 0}), high = low;
    for (Vec2 share : {Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) Widen(low, high, shine.Corner(share));
    const int left = std::max(0, static_cast<int>(low.x)), right = std::min(width_, static_cast<int>(high.x) + 1);
    const float unit = Dot(shine.right, shine.right);
    const Vec2 perShare{1 / (unit * shine.shape->size.x), 1 / (unit * shine.shape->size.y)};
    const Vec2 pivot{shine.shape->pivot.x / shine.shape->size.x, shine.shape->pivot.y / shine.shape->size.y};
    const Vec2 step = Vec2{shine.right.x, shine.up.x} * perShare;  // from one place of the map to the next
    for (int y = std::max(0, static_cast<int>(low.y)); y < std::min(kRows, static_cast<int>(high.y) + 1); ++y) {
      const Vec2 off = Vec2{static_cast<float>(left) + 0.5f, static_cast<float>(y) + 0.5f} - shine.at;
      Vec2 share = pivot + Vec2{Dot(off, shine.right), Dot(off, shine.up)} * perShare;
      for (int x = left; x < right; ++x, share += step) {
        const float strength = shine.shape->At(share) * shine.color.a;
        Color& c = light_[static_cast<size_t>(y * width_ + x)];
        c.r += shine.color.r * strength * (shine.fills ? std::max(0.0f, 1 - c.r) : 1);
        c.g += shine.color.g * strength * (shine.fills ? std::max(0.0f, 1 - c.g) : 1);
        c.b += shine.color.b * strength * (shine.fills ? std::max(0.0f, 1 - c.b) : 1);
      }
    }
  }

  // Into another texture each time: the last picture may still be drawn with the one before.
  TextureId upload() {
    auto byte = [](float v) {
      return static_cast<unsigned char>(std::min(v * (255 / Painter::kMostLight), 255.0f) + 0.5f);
    };
    unsigned char* into = bytes_.data();
    for (const Color& c : light_) {
      into[0] = byte(c.r);
      into[1] = byte(c.g);
      into[2] = byte(c.b);
      into += 4;
    }
    next_ = (next_ + 1) % textures_.size();
    Painter::UpdateTexture(textures_[next_], 0, 0, width_, kRows, bytes_.data());
    return textures_[next_];
  }

  int width_ = 0;
  Content content_;
  std::vector<Color> light_;
  std::vector<unsigned char> bytes_;
  std::array<TextureId, 3> textures_{};
  size_t next_ = 0;
};
LightMap map;
TextureId roundGlow = 0;  // the shape of lights without a picture

// How much of a round glow changes colours so that anybody could see it.
float reachOfGlow(Color color) {
  const float least = 1.5f / (255 * color.a * std::max({color.r, color.g, color.b, 0.01f}));  // see makeRound
  return least < 0.2f ? 1 - least * 2 : 0.8f - least;
}

void drawGlow(const Light& light, const Shine& shine) {
  if (light.Image)
    return Painter::Draw(light.Image,
                         {shine.Corner({0, 0}), shine.Corner({1, 0}), shine.Corner({1, 1}), shine.Corner({0, 1})},
                         shine.color, Paint::Add);
  if (!roundGlow) {
    roundGlow = Painter::MakeTexture(Shape::kSide, Shape::kSide, true);
    Painter::UpdateTexture(roundGlow, 0, 0, Shape::kSide, Shape::kSide, shine.shape->strength.data());
  }
  constexpr float kCorner = 0.28f;  // of a circle, which has a little more
  const float low = (1 - reachOfGlow(shine.color)) / 2, high = 1 - low;
  if (low >= high) return;
  const std::array<Corner, 4> whole{{{shine.Corner({low, low}), {low, high}},
                                     {shine.Corner({high, low}), {high, high}},
                                     {shine.Corner({high, high}), {high, low}},
                                     {shine.Corner({low, high}), {low, low}}}};
  for (const std::array<Corner, 4>& piece : Painter::CutCorners(whole, kCorner))
    Painter::Quad(roundGlow, piece, shine.color, Paint::Add);
}
}  // namespace

void Darkness::Set(Color atTop, Color atBottom) {
  top = atTop;
  bottom = atBottom;
}
Color Darkness::Top() { return top; }

// A morning comes ever nearer to full day and never gets there, but what is missing can't be seen.
bool Night::IsDark() { return std::min({top.r, top.g, top.b, bottom.r, bottom.g, bottom.b}) < 0.999f; }

TextureId Night::DrawMap(const WorldView& view) { return map.Draw(view); }

void Night::AddGlow(const WorldView& view) {
  const float darkness = std::min(1.0f, 2 * howDark());
  Shine shine;
  for (const Component* c : ClassOf<Light>().Live())
    if (const Light& light = static_cast<const Light&>(*c);
        seeLight(light, view, kGlowSize, light.Glow * darkness, shine))
      drawGlow(light, shine);
}

void Night::Stop() {
  map.Free();
  Painter::FreeTexture(roundGlow);
  roundGlow = 0;
}
