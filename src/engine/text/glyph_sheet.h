#pragma once
#include "engine/drawing/painter.h"
#include "engine/text/glyph_picture.h"

// The letters that were drawn so far, side by side on textures.
namespace GlyphSheet {
struct Place {
  TextureId texture = 0;
  Vec2 corner, size;  // in pixels; the upper left corner from the letter's origin, y up
  Vec2 uvMin, uvMax;  // uvMin: upper left
};
// Stays good until the frame ends. Empty for letters that leave no mark.
const Place& Find(const GlyphPicture::Wanted& wanted);

// The size to draw letters of so many pixels with. Sizes that stand still are drawn exactly; while something grows or
// shrinks a few sizes serve for all, so that no frame is spent on drawing letters.
uint16_t SizeFor(float pixels);
}  // namespace GlyphSheet
