#include "engine/text/text_drawing.h"

#include <cmath>

#include "engine/drawing/painter.h"
#include "engine/text/glyph_sheet.h"

namespace {
using TextDrawing::Look;
using TextDrawing::Place;
constexpr float kBoldGrowth = 0.02f;  // of <b>, in shares of the font size: the font itself is bold already

// Draws the letters of one text, all grown by the same measure.
class Pass {
 public:
  Pass(const Place& place, const Look& look)
      : place_(place),
        look_(look),
        scale_(place.right.Length()),
        isUpright_(std::abs(place.right.y) < 1e-4f && std::abs(place.down.x) < 1e-4f && place.right.x > 0 &&
                   place.down.y < 0) {}

  void Draw(const Font::Glyph& glyph, float growth, Color color) {
    if (glyph.size != size_) {
      size_ = glyph.size;
      drawnSize_ = GlyphSheet::SizeFor(size_ * scale_);
      zoom_ = size_ * scale_ * GlyphPicture::Wanted::kSizeSteps / static_cast<float>(drawnSize_);
    }
    if (glyph.bold) growth += glyph.size * kBoldGrowth;
    GlyphPicture::Wanted wanted;
    wanted.id = static_cast<uint16_t>(glyph.id);
    wanted.size = drawnSize_;
    wanted.face = glyph.sign ? Face::Signs : glyph.italic ? Face::Italic : Face::Usual;
    wanted.growth = static_cast<uint16_t>(std::lround(growth * scale_ / zoom_ * GlyphPicture::Wanted::kGrowthSteps));
    if (isUpright_ && std::abs(zoom_ - 1) < 0.02f)
      drawOnPixels(glyph, wanted, color);
    else
      drawAnywhere(glyph, wanted, color);
  }

 private:
  // Letters lie on whole pixels, between which they are drawn as they fall.
  void drawOnPixels(const Font::Glyph& glyph, GlyphPicture::Wanted& wanted, Color color) {
    constexpr int kSteps = GlyphPicture::Wanted::kShiftSteps;
    int steps = static_cast<int>(std::floor((place_.corner.x + glyph.at.x * scale_) * kSteps + 0.5f));
    wanted.shift = static_cast<uint8_t>(steps & (kSteps - 1));
    const GlyphSheet::Place& found = GlyphSheet::Find(wanted);
    if (!found.texture) return;
    float x = static_cast<float>(steps >> 2) + found.corner.x;
    float y =
        std::round(place_.corner.y + glyph.at.y * place_.down.y) + std::round(glyph.rise * scale_) + found.corner.y;
    Vec2 low{x, y - found.size.y}, high{x + found.size.x, y};
    paint(found, {low, {high.x, low.y}, high, {low.x, high.y}}, color);
  }
  void drawAnywhere(const Font::Glyph& glyph, const GlyphPicture::Wanted& wanted, Color color) {
    const GlyphSheet::Place& found = GlyphSheet::Find(wanted);
    if (!found.texture) return;
    Vec2 right = place_.right * (zoom_ / scale_), down = place_.down * (zoom_ / scale_);
    Vec2 corner = place_.corner + place_.right * glyph.at.x + place_.down * (glyph.at.y - glyph.rise) +
                  right * found.corner.x - down * found.corner.y;
    Vec2 across = right * found.size.x, below = down * found.size.y;
    paint(found, {corner + below, corner + below + across, corner + across, corner}, color);
  }
  void paint(const GlyphSheet::Place& found, const std::array<Vec2, 4>& at, Color color) {
    Vec2 low = found.uvMin, high = found.uvMax;
    Painter::Quad(found.texture, {{{at[0], {low.x, high.y}}, {at[1], high}, {at[2], {high.x, low.y}}, {at[3], low}}},
                  color, look_.paint);
  }

  const Place& place_;
  const Look& look_;
  float scale_, size_ = 0, zoom_ = 1;
  bool isUpright_;
  uint16_t drawnSize_ = 0;
};

Color colorOf(const Font::Glyph& glyph, const TextDrawing::Look& look) {
  if (!glyph.ownColor) return glyph.color * look.color;
  const Color own = glyph.color;
  const float light = 0.3f * own.r + 0.6f * own.g + 0.1f * own.b;
  const Color lit = light < look.leastLight ? Lerp(own, Colors::White, (look.leastLight - light) / (1 - light)) : own;
  return lit.WithAlpha(own.a * look.color.a);
}

void drawPicture(const Font::Layout::Inline& inside, const Place& place, const Look& look) {
  Picture picture = Picture::Load(inside.picture);
  if (!picture) return;
  Vec2 size = picture.Size() * (inside.size / std::max(picture.Size().x, picture.Size().y));
  Vec2 from = inside.at + (Vec2{inside.size, inside.size} - size) * 0.5f;
  auto at = [&](float x, float y) { return place.corner + place.right * (from.x + x) + place.down * (from.y + y); };
  Color color{1, 1, 1, inside.alpha * look.color.a};
  Painter::Draw(picture, {at(0, size.y), at(size.x, size.y), at(size.x, 0), at(0, 0)}, color, look.paint);
}
}  // namespace

void TextDrawing::Draw(const Font::Layout& layout, const Place& place, const Look& look) {
  Pass pass(place, look);
  auto isVisible = [&](int character) { return look.visibleCharacters < 0 || character < look.visibleCharacters; };
  if (look.outlineWidth > 0 && look.outline.a > 0) {
    Color color = look.outline.WithAlpha(look.outline.a * look.color.a);
    for (const Font::Glyph& glyph : layout.glyphs)
      if (isVisible(glyph.character)) pass.Draw(glyph, look.weight + look.outlineWidth, color);
  }
  for (const Font::Glyph& glyph : layout.glyphs)
    if (isVisible(glyph.character)) pass.Draw(glyph, look.weight, colorOf(glyph, look));
  for (const Font::Layout::Inline& picture : layout.pictures)
    if (isVisible(picture.character)) drawPicture(picture, place, look);
}
