#pragma once
#include <string>

using FT_Face = struct FT_FaceRec_*;
struct hb_font_t;

// The files that letters come from. The folder or file named by the setting QUORVEL_FONT comes first, then data/fonts,
// then the system's own font folders.
struct Face {
  enum Kind { Usual, Italic, Signs, kCount };  // Signs: for characters that the usual font lacks

  std::string file;
  FT_Face drawing = nullptr;
  hb_font_t* shaping = nullptr;
  float unitsPerSize = 1000;
  bool slants = false;  // there is no italic file: the upright letters are slanted

  bool Has(char32_t character) const;
  static const Face& Of(Kind kind);
};
