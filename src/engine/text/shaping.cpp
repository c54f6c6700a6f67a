#include "engine/text/shaping.h"

#include <hb.h>

#include "engine/text/faces.h"

bool IsThai(char32_t c) { return c >= 0x0E01 && c <= 0x0E5B; }

bool IsThaiMark(char32_t c) { return c == 0x0E31 || (c >= 0x0E33 && c <= 0x0E3A) || (c >= 0x0E47 && c <= 0x0E4E); }

namespace {
bool isSilent(char32_t c) { return c < 32; }
bool isCommon(char32_t c) {
  return c < U'A' || (c > U'Z' && c < U'a') || (c > U'z' && c < 0xC0) || (c >= 0x2000 && c < 0x2C00);
}

// Characters in a row that can be shaped together.
struct Run {
  size_t from = 0, to = 0;
  float size = 0;
  Face::Kind face = Face::Usual;
  bool thai = false;

  bool Continues(const Run& next) const { return size == next.size && face == next.face && thai == next.thai; }
};

Run runOf(const RichText& text, size_t i, const Run& before) {
  char32_t c = text.characters[i];
  const RichText::Look& look = text.looks[text.lookOf[i]];
  Run run{i, i + 1, look.size, look.italic ? Face::Italic : Face::Usual, IsThai(c)};
  if (isCommon(c)) run.thai = before.thai;
  if (!isSilent(c) && !Face::Of(run.face).Has(c) && Face::Of(Face::Signs).Has(c)) run.face = Face::Signs;
  return run;
}

void shapeRun(const RichText& text, const Run& run, std::vector<ShapedGlyph>& into) {
  const Face& face = Face::Of(run.face);
  if (!face.shaping) return;
  static hb_buffer_t* const buffer = hb_buffer_create();
  static const hb_language_t thai = hb_language_from_string("th", -1), english = hb_language_from_string("en", -1);
  hb_buffer_clear_contents(buffer);
  hb_buffer_set_cluster_level(buffer, HB_BUFFER_CLUSTER_LEVEL_MONOTONE_CHARACTERS);
  for (size_t i = run.from; i < run.to; ++i)
    if (!isSilent(text.characters[i])) hb_buffer_add(buffer, text.characters[i], static_cast<unsigned>(i));
  hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_buffer_set_script(buffer, run.thai ? HB_SCRIPT_THAI : HB_SCRIPT_LATIN);
  hb_buffer_set_language(buffer, run.thai ? thai : english);
  hb_shape(face.shaping, buffer, nullptr, 0);

  unsigned count = 0;
  const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* position = hb_buffer_get_glyph_positions(buffer, &count);
  float unit = run.size / face.unitsPerSize;
  for (unsigned i = 0; i < count; ++i)
    into.push_back({info[i].codepoint,
                    {static_cast<float>(position[i].x_offset) * unit, static_cast<float>(-position[i].y_offset) * unit},
                    static_cast<float>(position[i].x_advance) * unit,
                    static_cast<int>(info[i].cluster),
                    run.face == Face::Signs});
}
}  // namespace

std::vector<ShapedGlyph> Shape(const RichText& text) {
  std::vector<ShapedGlyph> glyphs;
  glyphs.reserve(text.characters.size());
  Run run;
  auto finish = [&] {
    if (run.to > run.from) shapeRun(text, run, glyphs);
  };
  for (size_t i = 0; i < text.characters.size(); ++i) {
    const RichText::Look& look = text.looks[text.lookOf[i]];
    if (look.picture >= 0) {
      finish();
      run = {i + 1, i + 1, look.size, run.face, run.thai};
      glyphs.push_back({0, {}, look.size * 1.25f, static_cast<int>(i)});
      continue;
    }
    Run next = runOf(text, i, run);
    if (run.to > run.from && run.Continues(next)) {
      run.to = next.to;
    } else {
      finish();
      run = next;
    }
  }
  finish();
  return glyphs;
}
