#include "engine/text/font.h"

#include <algorithm>
#include <unordered_map>

#include "engine/text/line_breaks.h"
#include "engine/text/rich_text.h"
#include "engine/text/shaping.h"

namespace Font {
namespace {
// Room for the marks above and below, and where letters stand in it, in shares of the font size.
constexpr float kLineHeight = 1.45f, kBaselineBelowMiddle = 0.34f;
constexpr float kPictureSize = 1.15f;

bool isSpace(char32_t c) { return c == U' ' || c == U'\t' || c == 0x200B || c == U'\n'; }

// Sets one text: shapes it, breaks it into lines and puts the glyphs in their places.
class Setter {
 public:
  Setter(std::string_view text, const Style& style)
      : style_(style), text_(RichText::Read(text, style.size, style.rich)), glyphs_(Shape(text_)) {
    widths_.resize(text_.characters.size());
    for (const ShapedGlyph& glyph : glyphs_) widths_[glyph.character] += glyph.advance;
  }

  Layout Set() {
    layout_.lineHeight = style_.lineHeight > 0 ? style_.lineHeight : style_.size * kLineHeight;
    breakIntoLines();
    for (const Line& line : lines_) layout_.size.x = std::max(layout_.size.x, line.width);
    for (const Line& line : lines_) place(line);
    layout_.links = std::move(text_.links);
    return std::move(layout_);
  }

 private:
  struct Line {
    int from = 0, to = 0;
    float width = 0;  // without spaces at the end
  };

  void breakIntoLines() {
    int length = static_cast<int>(text_.characters.size());
    if (style_.wrapWidth > 0) mayBegin_ = FindLineBreaks(text_.characters);
    for (int from = 0;;) {
      int end = static_cast<int>(std::find(text_.characters.begin() + from, text_.characters.end(), U'\n') -
                                 text_.characters.begin());
      breakParagraph(from, end);
      if (end == length) break;
      from = end + 1;
    }
  }

  void breakParagraph(int from, int end) {
    // A text set in exactly the width that was measured for it stays on its line.
    float most = style_.wrapWidth > 0 ? style_.wrapWidth + style_.size * 0.02f : 1e30f;
    Line line{from, end};
    float pen = 0;
    int lastBreak = from;
    float widthAtBreak = 0;
    for (int i = from; i < end; ++i) {
      if (i > line.from && style_.wrapWidth > 0 && mayBegin_[i]) {
        lastBreak = i;
        widthAtBreak = line.width;
      }
      pen += widths_[i];
      if (isSpace(text_.characters[i])) continue;
      if (pen > most && i > line.from) {
        if (lastBreak <= line.from) {  // one word that is longer than the line
          lastBreak = startOfCluster(i, line.from);
          widthAtBreak = line.width;
        }
        if (lastBreak > line.from) {
          lines_.push_back({line.from, lastBreak, widthAtBreak});
          line = {lastBreak, end};
          pen = 0;
          i = lastBreak - 1;
          continue;
        }
      }
      line.width = pen;
    }
    lines_.push_back(line);
  }
  int startOfCluster(int i, int least) const {
    auto hangsOnNext = [&](int c) { return text_.characters[c] >= 0x0E40 && text_.characters[c] <= 0x0E44; };
    while (i > least && (IsThaiMark(text_.characters[i]) || hangsOnNext(i - 1))) --i;
    return i;
  }

  void place(const Line& line) {
    float largest = line.from == line.to ? style_.size : 0;
    for (int i = line.from; i < line.to; ++i) largest = std::max(largest, lookOf(i).size);
    float height = layout_.lineHeight * std::max(1.0f, largest / style_.size);
    float baseline = layout_.size.y + height / 2 + kBaselineBelowMiddle * largest;
    float room = style_.wrapWidth > 0 ? style_.wrapWidth : layout_.size.x;
    float share = style_.align == Align::Left ? 0 : style_.align == Align::Center ? 0.5f : 1;
    Vec2 pen{(room - line.width) * share, baseline};

    placeCarets(line, pen.x);
    while (nextGlyph_ < glyphs_.size() && glyphs_[nextGlyph_].character < line.to) {
      const ShapedGlyph& glyph = glyphs_[nextGlyph_++];
      if (!isSpace(text_.characters[glyph.character])) add(glyph, pen);
      pen.x += glyph.advance;
    }
    layout_.lineWidths.push_back(line.width);
    layout_.size.y += height;
  }
  void placeCarets(const Line& line, float x) {
    layout_.carets.resize(text_.characters.size() + 1);
    for (int i = line.from; i < line.to; x += widths_[i++]) layout_.carets[i] = {x, layout_.size.y};
    layout_.carets[line.to] = {x, layout_.size.y};
  }

  void add(const ShapedGlyph& glyph, Vec2 pen) {
    const RichText::Look& look = lookOf(glyph.character);
    if (look.picture >= 0) {
      float size = look.size * kPictureSize;
      Vec2 corner{pen.x + (glyph.advance - size) / 2, pen.y - kBaselineBelowMiddle * look.size - size / 2};
      layout_.pictures.push_back({text_.pictures[look.picture], corner, size, look.color.a, glyph.character});
      return;
    }
    layout_.glyphs.push_back({glyph.id,
                              {pen.x + glyph.offset.x, pen.y},
                              -glyph.offset.y,
                              look.size,
                              look.color,
                              look.ownColor,
                              look.bold,
                              look.italic,
                              glyph.sign,
                              look.link,
                              glyph.character});
  }
  const RichText::Look& lookOf(int character) const { return text_.looks[text_.lookOf[character]]; }

  const Style& style_;
  RichText text_;
  std::vector<ShapedGlyph> glyphs_;
  std::vector<float> widths_;  // of each character
  std::vector<bool> mayBegin_;
  std::vector<Line> lines_;
  size_t nextGlyph_ = 0;
  Layout layout_;
};

struct Asked {
  std::string_view text;
  const Style& style;
};
struct Kept {
  std::string text;
  Style style;
};
struct SameText {
  using is_transparent = void;
  bool operator()(const auto& a, const auto& b) const { return a.text == b.text && a.style == b.style; }
};
struct HashText {
  using is_transparent = void;
  size_t operator()(const auto& asked) const {
    size_t hash = std::hash<std::string_view>()(asked.text);
    for (float part : {asked.style.size, asked.style.wrapWidth, asked.style.lineHeight})
      hash = hash * 31 + std::hash<float>()(part);
    return hash * 8 + static_cast<size_t>(asked.style.align) * 2 + asked.style.rich;
  }
};
using Layouts = std::unordered_map<Kept, std::shared_ptr<const Layout>, HashText, SameText>;
}  // namespace

// Two generations: what was not asked for while the younger one filled up is forgotten.
std::shared_ptr<const Layout> Lay(std::string_view text, const Style& style) {
  constexpr size_t kKept = 2000;
  static Layouts recent, older;
  Asked asked{text, style};
  if (auto found = recent.find(asked); found != recent.end()) return found->second;
  std::shared_ptr<const Layout> layout;
  if (auto found = older.find(asked); found != older.end()) layout = found->second;
  if (!layout) layout = std::make_shared<const Layout>(Setter(text, style).Set());
  if (recent.size() >= kKept) {
    older = std::move(recent);
    recent.clear();
  }
  recent.emplace(Kept{std::string(text), style}, layout);
  return layout;
}

Vec2 Measure(std::string_view text, const Style& style) { return Lay(text, style)->size; }
}  // namespace Font
