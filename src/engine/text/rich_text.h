#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"

// A text whose tags have been read: its characters, each with the look that the tags around it ask for.
struct RichText {
  struct Look {
    float size = 0;
    Color color;
    bool ownColor = false, bold = false, italic = false;
    int link = -1;
    int picture = -1;  // the character stands for this picture
  };
  std::vector<char32_t> characters;
  std::vector<int> lookOf;  // of each character
  std::vector<Look> looks;
  std::vector<std::string> links, pictures;

  static RichText Read(std::string_view text, float size, bool withTags);
};
