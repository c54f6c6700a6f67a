#include <algorithm>

#include "engine/drawing/painter.h"
#include "engine/text/text_drawing.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_walk.h"

using TextAlign = Font::Align;
using TextVerticalAlign = Label::VerticalAlign;
ENUM(TextAlign, Left, Center, Right)
ENUM(TextVerticalAlign, Top, Middle, Bottom)
DESCRIBE(Label, Graphic) {
  FIELDS(Text, FontSize, LineHeight, Rich, Wrap, ShrinkToFit, OnDark, Align, Vertical, Weight, Outline, OutlineWidth,
         VisibleCharacters, OnLink)
  METHODS(SetText)
}

// A text as it stands in its rectangle.
struct Label::Set {
  std::shared_ptr<const Font::Layout> layout;
  Vec2 corner;  // upper left, from the rectangle's own upper left corner; y down
};

static Font::Style styleOf(const Label& label, float width, float size) {
  Font::Style style;
  style.size = size;
  style.lineHeight = label.LineHeight * size / std::max(label.FontSize, 0.01f);
  style.wrapWidth = label.Wrap ? std::max(width, 0.0f) : 0;
  style.align = label.Align;
  style.rich = label.Rich;
  return style;
}

void Label::SetText(std::string_view text) {
  if (Text != text) Text = text;
}

Vec2 Label::NeededSize() const { return Font::Measure(Text, styleOf(*this, UiPlaces::SizeOf(object()).x, FontSize)); }
float Label::NeededWidth() const { return Font::Measure(Text, styleOf(*this, 0, FontSize)).x; }
int Label::Lines() const { return Font::Lay(Text, styleOf(*this, UiPlaces::SizeOf(object()).x, FontSize))->Lines(); }

float Label::fittingSize(Vec2 room) const {
  constexpr float kLeastShare = 0.6f, kStep = 0.95f;
  auto fits = [&](const Font::Layout& layout) {
    return layout.size.x <= room.x * 1.01f && layout.size.y <= room.y * 1.01f;
  };
  auto whole = Font::Lay(Text, styleOf(*this, room.x, FontSize));
  if (fits(*whole)) return FontSize;
  if (fitted_ == whole && fittedRoom_ == room) return fittedSize_;
  float size = FontSize;
  while (size * kStep >= FontSize * kLeastShare) {
    size *= kStep;
    if (fits(*Font::Lay(Text, styleOf(*this, room.x, size)))) break;
  }
  fitted_ = whole;
  fittedRoom_ = room;
  return fittedSize_ = size;
}

Label::Set Label::set(Vec2 room) const {
  float size = ShrinkToFit ? fittingSize(room) : FontSize;
  Set set{Font::Lay(Text, styleOf(*this, room.x, size)), {}};
  Vec2 left = room - set.layout->size;
  if (!Wrap || room.x <= 0) set.corner.x = left.x * static_cast<float>(Align) / 2;
  set.corner.x -= shift_;
  set.corner.y = left.y * static_cast<float>(Vertical) / 2;
  return set;
}

static void drawCaret(const Font::Layout& layout, const TextDrawing::Place& place, int caret, Color color) {
  bool blinks = std::fmod(Clock::RealNow(), 1.0) < 0.6;
  Vec2 at = layout.carets[std::min<size_t>(static_cast<size_t>(caret), layout.carets.size() - 1)];
  auto corner4 = [&](float x, float y) {
    return Corner{place.corner + place.right * (at.x + x) + place.down * (at.y + y), {}};
  };
  float high = layout.lineHeight * 0.1f, low = layout.lineHeight * 0.9f;
  if (blinks) Painter::Quad(0, {{corner4(0, low), corner4(2.5f, low), corner4(2.5f, high), corner4(0, high)}}, color);
}

void Label::draw(const UiElement& element) const {
  if (Text.empty() && caret_ < 0) return;
  constexpr float kStrongerBy = 0.55f, kFullFrom = 28;  // pixels of strokes at a Weight of 1, in letters of this size
  Box own = element.place.Own();
  Set text = set(own.size);
  Vec2 corner{own.min.x + text.corner.x, own.Max().y - text.corner.y};
  const Font::Layout& layout = *text.layout;
  Vec2 written = layout.size;
  UiPlace around{element.place.matrix, written, {-corner.x / written.x, (written.y - corner.y) / written.y}};
  if (written.x > 0 && !around.Around().Overlaps(element.clip)) return;

  const Object::Matrix& matrix = element.place.matrix;
  TextDrawing::Place place{matrix.Apply(corner), matrix.ApplyDirection({1, 0}), matrix.ApplyDirection({0, -1})};
  TextDrawing::Look look;
  look.color = Tint.WithAlpha(Tint.a * element.alpha);
  look.weight = Weight * kStrongerBy * std::min(1.0f, FontSize / kFullFrom);
  look.leastLight = OnDark ? 0.72f : 0;
  look.outline = Outline;
  look.outlineWidth = OutlineWidth;
  look.visibleCharacters = VisibleCharacters;
  if (!isInField_) return TextDrawing::Draw(layout, place, look);

  Painter::PushClip(element.place.Around());
  if (isMarked_) {
    const Vec2 across = place.right * written.x, down = place.down * written.y;
    Painter::Quad(0,
                  {{{place.corner + down, {}},
                    {place.corner + down + across, {}},
                    {place.corner + across, {}},
                    {place.corner, {}}}},
                  look.color.WithAlpha(look.color.a * 0.25f));
  }
  TextDrawing::Draw(layout, place, look);
  if (caret_ >= 0) drawCaret(layout, place, caret_, look.color);
  Painter::PopClip();
}

Vec2 Label::pointInText(const Set& set, Vec2 screen) const {
  UiPlace place = UiPlaces::OnScreen(object());
  Vec2 point = place.matrix.Inverse().Apply(screen);
  return {point.x - place.Own().min.x - set.corner.x, place.Own().Max().y - point.y - set.corner.y};
}

std::string Label::LinkAt(Vec2 screen) const {
  if (!Rich || Text.find("<link") == Text.npos) return "";
  Set text = set(UiPlaces::SizeOf(object()));
  const Font::Layout& layout = *text.layout;
  Vec2 point = pointInText(text, screen);
  for (const Font::Glyph& glyph : layout.glyphs) {
    if (glyph.link < 0) continue;
    Vec2 from = layout.carets[static_cast<size_t>(glyph.character)],
         to = layout.carets[static_cast<size_t>(glyph.character) + 1];
    float right = to.y == from.y ? to.x : from.x + glyph.size;  // the last of its line
    if (Box{from, {right - from.x, layout.lineHeight}}.Contains(point))
      return layout.links[static_cast<size_t>(glyph.link)];
  }
  return "";
}

int Label::characterAt(Vec2 screen) const {
  Set text = set(UiPlaces::SizeOf(object()));
  Vec2 point = pointInText(text, screen) - Vec2{0, text.layout->lineHeight / 2};
  const std::vector<Vec2>& carets = text.layout->carets;
  auto distance = [&](Vec2 caret) { return std::abs(caret.x - point.x) + std::abs(caret.y - point.y) * 100; };
  // A mark above or below a letter takes no room: what is written next comes after it.
  auto nearest =
      std::min_element(carets.rbegin(), carets.rend(), [&](Vec2 a, Vec2 b) { return distance(a) < distance(b); });
  return static_cast<int>(carets.rend() - nearest) - 1;
}

void Label::pointerClicked(const PointerPress& press) {
  if (std::string link = LinkAt(press.screen); !link.empty()) OnLink.Call(link);
}
