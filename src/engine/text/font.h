#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/base/vec.h"

// Lays out text in the game's one font: Thai marks above and below their letters, lines broken between words, and tags:
// <color=name|#hex>, <alpha=#hh>, <size=n>, <b>, <i>, <br>, <link=id>, <sprite=picture path>. What is no tag of ours,
// or is only half typed, shows as text.
namespace Font {
enum class Align { Left, Center, Right };

struct Style {
  float size = 28;            // pixels at 1280 x 720, or any other unit
  float wrapWidth = 0;        // 0: one line until <br> or a line feed
  float lineHeight = 0;       // 0: the font's own
  Align align = Align::Left;  // within wrapWidth, or within the longest line
  bool rich = true;
  bool operator==(const Style&) const = default;
};

struct Glyph {
  unsigned id;
  Vec2 at;     // where its line's writing has come to; y down from the top of the text
  float rise;  // above that: marks sit on their letters
  float size;
  Color color;    // multiplies the text's own colour
  bool ownColor;  // the colour came from a tag and replaces the text's
  bool bold, italic;
  bool sign;      // from the font of signs, which has what the usual one lacks
  int link;       // index into Layout::links, or -1
  int character;  // index of the character in the text without tags
};
struct Layout {
  std::vector<Glyph> glyphs;
  std::vector<std::string> links;
  struct Inline {
    std::string picture;
    Vec2 at;  // upper left corner of a square
    float size;
    float alpha;
    int character;
  };
  std::vector<Inline> pictures;
  Vec2 size;  // of all lines
  std::vector<float> lineWidths;
  float lineHeight = 0;
  std::vector<Vec2> carets;  // where each character begins, at the top of its line, and where the text ends
  int Lines() const { return static_cast<int>(lineWidths.size()); }
};

// Kept for texts that are asked for again, so it may be called every frame.
std::shared_ptr<const Layout> Lay(std::string_view text, const Style& style);
Vec2 Measure(std::string_view text, const Style& style);
}  // namespace Font
