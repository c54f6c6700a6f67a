#pragma once
#include <vector>

#include "engine/base/vec.h"
#include "engine/text/rich_text.h"

// A letter or mark as the font wants it set: lengths are in the text's unit, y down.
struct ShapedGlyph {
  unsigned id = 0;
  Vec2 offset;
  float advance = 0;
  int character = 0;  // that it belongs to
  bool sign = false;  // from Face::Signs
};

// Chooses and places the glyphs of a text as if it were one endless line.
std::vector<ShapedGlyph> Shape(const RichText& text);

// Marks and vowels that hang on the letter before them: never parted from it.
bool IsThaiMark(char32_t character);
bool IsThai(char32_t character);
