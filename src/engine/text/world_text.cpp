#include "engine/drawing/shapes.h"
#include "engine/text/text_drawing.h"

using WorldTextAlign = WorldText::Align;
ENUM(WorldTextAlign, Left, Center, Right)
DESCRIBE(WorldText, Drawn) { FIELDS(Text, FontSize, Outline, OutlineWidth, WrapWidth, Alignment) }

static std::shared_ptr<const Font::Layout> layoutOf(const WorldText& text) {
  Font::Style style;
  style.size = text.FontSize;
  style.wrapWidth = text.WrapWidth;
  style.align = static_cast<Font::Align>(text.Alignment);
  return Font::Lay(text.Text, style);
}

// From the object's place to the upper left corner: the place is the middle of the height, and the side that the text
// is aligned to.
static Vec2 cornerOf(const WorldText& text, const Font::Layout& layout) {
  float width = text.WrapWidth > 0 ? text.WrapWidth : layout.size.x;
  return {-width * static_cast<float>(text.Alignment) / 2, layout.size.y / 2};
}

Vec2 WorldText::TextSize() const { return layoutOf(*this)->size; }

Box WorldText::Bounds() const {
  auto layout = layoutOf(*this);
  Vec2 corner = cornerOf(*this, *layout);
  float width = WrapWidth > 0 ? WrapWidth : layout->size.x;
  return object().WorldMatrix().Around({{corner.x, corner.y - layout->size.y}, {width, layout->size.y}});
}

void TextDrawing::Draw(const WorldText& text, Vec2 origin, Vec2 right, Vec2 up, Color tint) {
  auto layout = layoutOf(text);
  Vec2 corner = cornerOf(text, *layout);
  if (right.x * up.y < right.y * up.x) right = -right;  // over somebody who faces the other way it still reads
  Look look;
  look.color = tint;
  look.weight = text.FontSize * 0.01f;  // like the labels of the interface
  look.outline = text.Outline;
  look.outlineWidth = text.OutlineWidth * text.FontSize;
  look.paint = text.Look;
  Draw(*layout, {origin + right * corner.x + up * corner.y, right, -up}, look);
}
