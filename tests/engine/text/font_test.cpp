#include "engine/text/font.h"

#include <gtest/gtest.h>

#include "engine/base/texts.h"
#include "engine/text/line_breaks.h"

namespace {
// The text with a bar wherever a new line may begin.
std::string breaksOf(std::string_view text) {
  std::vector<char32_t> characters = Texts::Characters(text);
  std::vector<bool> mayBegin = FindLineBreaks(characters);
  std::string shown;
  for (size_t i = 0; i < characters.size(); ++i) {
    if (mayBegin[i]) shown += '|';
    shown += Texts::FromCharacters(&characters[i], 1);
  }
  return shown;
}

int charactersShown(std::string_view text) { return static_cast<int>(Font::Lay(text, {})->carets.size()) - 1; }
}  // namespace

TEST(LineBreaks, FallBetweenWordsOfBothLanguages) {
  const std::pair<const char*, const char*> cases[] = {
      {"กล้วยทอดกรอบ", "กล้วย|ทอด|กรอบ"},
      {"ลุงมิบที่ท่าเรือ", "ลุง|มิบ|ที่|ท่าเรือ"},
      {"ปลูกข้าวโพด 2 ฝัก", "ปลูก|ข้าวโพด |2 |ฝัก"},
      {"Rice for sale", "Rice |for |sale"},
      {"ใช้ hammer ทุบ", "ใช้ |hammer |ทุบ"},
      {"(แพง!) เร็ว ๆ", "(แพง!) |เร็ว ๆ"},
      {"costs 1,250.50 - $3", "costs |1,250.50 |- |$3"},
      {"", ""},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(breaksOf(text), expected);
}

TEST(Font, TagsThatAreNoneOfOursShowAsText) {
  const std::pair<const char*, int> cases[] = {
      {"<b>Hi</b>", 2},
      {"<color=red>Hi", 2},
      {"Hi</color></size>", 2},
      {"<b><i>Hi</b></i>", 2},
      {"<colo", 5},
      {"<color=#c5", 10},
      {"<color", 6},
      {"a < b > c", 9},
      {"<unknown>Hi", 11},
      {"<size=>Hi", 9},
      {"<color=yello>Hi", 2},
      {"<size=abc>Hi", 2},
      {"<<b>Hi</b>>", 4},
      {"a<br>b", 3},
      {"<", 1},
      {"</", 2},
      {"<sprite=icons/milk>", 1},
      {"\xff\xfe<b", 4},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(charactersShown(text), expected) << text;
}

TEST(Font, ColorsAndLinksReachTheirLettersOnly) {
  auto laid = Font::Lay("a<color=#ff0000>b<link=shop>c</color>d</link>e", {});
  ASSERT_EQ(laid->glyphs.size(), 5u);
  const bool red[] = {false, true, true, false, false};
  const int link[] = {-1, -1, 0, 0, -1};
  for (int i = 0; i < 5; ++i) {
    EXPECT_EQ(laid->glyphs[i].ownColor, red[i]);
    EXPECT_EQ(laid->glyphs[i].link, link[i]);
  }
  EXPECT_EQ(laid->links, std::vector<std::string>{"shop"});
}

TEST(Font, ThaiMarksTakeNoRoomAndStandAboveEachOther) {
  float plain = Font::Measure("ปน", {}).x;
  for (const char* marked : {"ปิน", "ปี่น", "ปู่น", "ปั้น"}) EXPECT_NEAR(Font::Measure(marked, {}).x, plain, 0.01f) << marked;
  auto laid = Font::Lay("ที่", {});
  ASSERT_EQ(laid->glyphs.size(), 3u);
  // Above a vowel the tone mark is another one than above a bare letter, or it is lifted.
  const Font::Glyph &high = laid->glyphs[2], &low = Font::Lay("ท่", {})->glyphs[1];
  EXPECT_TRUE(high.id != low.id || high.rise > low.rise);
}

TEST(Font, WrapsWithinTheWidthAndStaysOnOneLineInItsOwn) {
  const char* text = "ผู้ใหญ่บ้านกับคุณครูไปตลาดซื้อปลาทูมาทำกับข้าวเย็น with 2 friends";
  Font::Style style;
  Vec2 whole = Font::Measure(text, style);
  style.wrapWidth = whole.x;
  EXPECT_EQ(Font::Lay(text, style)->Lines(), 1);
  style.wrapWidth = 200;
  auto wrapped = Font::Lay(text, style);
  EXPECT_GE(wrapped->Lines(), static_cast<int>(whole.x / 200));
  for (float width : wrapped->lineWidths) EXPECT_LE(width, 201);
  EXPECT_NEAR(wrapped->size.y, whole.y * static_cast<float>(wrapped->Lines()), 0.01f);
  // A word without end is cut rather than left to stick out, and a letter always fits.
  style.wrapWidth = 60;
  EXPECT_GT(Font::Lay("Mississippimississippi", style)->Lines(), 3);
  style.wrapWidth = 1;
  EXPECT_EQ(Font::Lay("ab", style)->Lines(), 2);
}

TEST(Font, EmptyTextsAndLineFeedsHaveLines) {
  EXPECT_EQ(Font::Lay("", {})->Lines(), 1);
  EXPECT_EQ(Font::Lay("a\n\nb", {})->Lines(), 3);
  EXPECT_EQ(Font::Lay("a<br>", {})->Lines(), 2);
  Font::Style large;
  EXPECT_GT(Font::Measure("<size=56>a</size>\nb", large).y, Font::Measure("a\nb", large).y);
}

TEST(Font, AlignsWithinTheWidth) {
  Font::Style style;
  style.wrapWidth = 300;
  style.align = Font::Align::Right;
  auto laid = Font::Lay("ok", style);
  EXPECT_NEAR(laid->carets.back().x, 300, 0.01f);
  style.align = Font::Align::Center;
  laid = Font::Lay("ok", style);
  EXPECT_NEAR(laid->carets.front().x + laid->carets.back().x, 300, 0.01f);
}

TEST(Font, TheSameTextIsLaidOutOnce) { EXPECT_EQ(Font::Lay("ข้าวโพด", {}), Font::Lay("ข้าวโพด", {})); }

TEST(Font, APictureTypedIntoANameIsNoEmptyBox) { EXPECT_NE(Font::Lay("🐃", {})->glyphs.at(0).id, 0u); }
