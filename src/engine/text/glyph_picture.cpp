#include "engine/text/glyph_picture.h"

#include <ft2build.h>

#include <memory>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace {
struct Release {
  void operator()(FT_Glyph glyph) const { FT_Done_Glyph(glyph); }
};
using Letter = std::unique_ptr<FT_GlyphRec, Release>;

Letter load(const GlyphPicture::Wanted& wanted) {
  const Face& face = Face::Of(static_cast<Face::Kind>(wanted.face));
  if (!face.drawing) return {};
  FT_Set_Char_Size(face.drawing, 0, wanted.size * 64 / GlyphPicture::Wanted::kSizeSteps, 72, 72);
  // No hinting: it moves the dots of small letters into their stems.
  if (FT_Load_Glyph(face.drawing, wanted.id, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
  FT_Outline& outline = face.drawing->glyph->outline;
  if (face.slants) {
    FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
    FT_Outline_Transform(&outline, &slant);
  }
  FT_Outline_Translate(&outline, wanted.shift * 64 / GlyphPicture::Wanted::kShiftSteps, 0);
  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(face.drawing->glyph, &glyph) != 0) return {};
  return Letter(glyph);
}

// The shape grown on all sides.
Letter grown(const Letter& shape, float radius) {
  static FT_Stroker stroker = [] {
    FT_Stroker made = nullptr;
    FT_Stroker_New(Face::Of(Face::Usual).drawing->glyph->library, &made);
    return made;
  }();
  FT_Stroker_Set(stroker, static_cast<FT_Fixed>(radius * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  FT_Glyph glyph = shape.get();
  if (FT_Glyph_StrokeBorder(&glyph, stroker, false, false) != 0) return {};
  return Letter(glyph);
}

}  // namespace

GlyphPicture GlyphPicture::Draw(const Wanted& wanted) {
  GlyphPicture picture;
  Letter letter = load(wanted);
  if (letter && wanted.growth > 0) letter = grown(letter, static_cast<float>(wanted.growth) / Wanted::kGrowthSteps);
  FT_Glyph glyph = letter.get();
  // A bitmap takes the place of the outline, which it leaves to its owner.
  if (!glyph || FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, false) != 0) return picture;
  Letter drawn(glyph);
  auto* rows = reinterpret_cast<FT_BitmapGlyph>(glyph);
  picture.left = rows->left;
  picture.top = rows->top;
  picture.width = static_cast<int>(rows->bitmap.width);
  picture.height = static_cast<int>(rows->bitmap.rows);
  for (int y = 0; y < picture.height; ++y) {
    const unsigned char* row = rows->bitmap.buffer + y * rows->bitmap.pitch;
    picture.coverage.insert(picture.coverage.end(), row, row + picture.width);
  }
  return picture;
}
