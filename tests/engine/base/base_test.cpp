#include <gtest/gtest.h>

#include <limits>
#include <set>

#include "engine/base/chance.h"
#include "engine/base/color.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/texts.h"

TEST(Numbers, WritesThemForPlayers) {
  using namespace Numbers;
  EXPECT_EQ(Grouped(int64_t{1234567}), "1,234,567");
  EXPECT_EQ(Grouped(int64_t{-123}), "-123");
  EXPECT_EQ(Grouped(std::numeric_limits<int64_t>::min()), "-9,223,372,036,854,775,808");
  EXPECT_EQ(Grouped(1234.56, 1), "1,234.6");
  EXPECT_EQ(Fixed(1.005, 2), "1.00");
  EXPECT_EQ(Fixed(2.5, 0), "3");
  EXPECT_EQ(Fixed(-0.125, 2), "-0.13");
  EXPECT_EQ(Fixed(-0.001, 2), "0.00");
  EXPECT_EQ(Short(1.50, 2), "1.5");
  EXPECT_EQ(Short(100, 2), "100");
  EXPECT_EQ(Padded(7, 2), "07");
  EXPECT_EQ(Padded(-7, 3), "-007");
  EXPECT_EQ(Str("Day ", 3, ' ', true, ' ', 0.1f), "Day 3 True 0.1");
}

TEST(Numbers, ShortestTextReadsBackAsTheSameFloat) {
  for (float value : {0.1f, 1e10f, -3.4e38f, 1.17e-38f, 1e-45f, 16777216.0f, 1.0f / 3}) {
    std::string text = Numbers::Shortest(value);
    EXPECT_EQ(text.find_first_of("eE+"), text.npos) << text;
    EXPECT_EQ(Numbers::ParseFloat(text), value) << text;
  }
}

TEST(Numbers, ReadsWholeNumbersOnly) {
  using namespace Numbers;
  EXPECT_EQ(ParseInt(" +42 "), 42);
  EXPECT_EQ(ParseFloat("-1.5e2"), -150.0f);
  EXPECT_EQ(ParseBool("TRUE"), true);
  for (const char* bad : {"", " ", "-", "4x", "1 2", "1.5", "2147483648", "+-3", "nan"})
    EXPECT_FALSE(ParseInt(bad)) << bad;
  for (const char* bad : {"", "nan", "inf", "-infinity", "1,5", "1e99", "0x10"}) EXPECT_FALSE(ParseFloat(bad)) << bad;
  EXPECT_EQ(IntOr0("many"), 0);
}

TEST(Numbers, CutsAndSaturates) {
  using namespace Numbers;
  EXPECT_EQ(ToInt(-1.9), -1);
  EXPECT_EQ(ToInt(3e9), std::numeric_limits<int32_t>::max());
  EXPECT_EQ(ToInt(-3e9), std::numeric_limits<int32_t>::min());
  EXPECT_EQ(ToInt(std::numeric_limits<double>::quiet_NaN()), 0);
  EXPECT_EQ(ToInt64(1e19), std::numeric_limits<int64_t>::max());
  EXPECT_EQ(RoundEven(2.5), 2);
  EXPECT_EQ(RoundEven(3.5), 4);
}

TEST(Texts, CountsCharactersOfThaiAndBrokenText) {
  const std::string thai = "ข้าวผัด 🍚";
  EXPECT_EQ(Texts::Length(thai), 9u);
  EXPECT_EQ(Texts::Utf16Length(thai), 10u);
  EXPECT_EQ(Texts::Part(thai, 4, 3), "ผัด");
  EXPECT_EQ(Texts::Part(thai, 50), "");
  auto characters = Texts::Characters(thai);
  EXPECT_EQ(Texts::FromCharacters(characters.data(), characters.size()), thai);
  EXPECT_EQ(Texts::Characters("a\xE0\xB8z\xFF"), (std::vector<char32_t>{'a', 0xFFFD, 0xFFFD, 'z', 0xFFFD}));
  EXPECT_EQ(Texts::Characters("\xED\xA0\x80").front(), 0xFFFDu);  // half of a pair is no character
}

TEST(Texts, SplitsJoinsAndReplaces) {
  EXPECT_EQ(Texts::Split("a,,b,", ','), (std::vector<std::string>{"a", "", "b", ""}));
  EXPECT_EQ(Texts::Split("", ','), (std::vector<std::string>{""}));
  EXPECT_EQ(Texts::Join({"a", "", "b"}, "+"), "a++b");
  EXPECT_EQ(Texts::Join({"", "b"}, "+"), "+b");
  EXPECT_EQ(Texts::Replace("aaa", "a", "aa"), "aaaaaa");
  EXPECT_EQ(Texts::Trim("\n ข้าว \t"), "ข้าว");
  EXPECT_EQ(Texts::WithoutTags("<b>Hi</b> <color=#ff0000>5 < 6</color> <3 <b"), "Hi 5 < 6 <3 <b");
}

TEST(Color, ReadsNamesAndHex) {
  EXPECT_EQ(Color::Parse("#FF0000"), Colors::Red);
  EXPECT_EQ(Color::Parse("#00ff0000")->a, 0);
  EXPECT_EQ(Color::Parse("Yellow"), Colors::Yellow);
  for (const char* bad : {"", "#", "#12", "#12345g", "#-12345", "mauvish"}) EXPECT_FALSE(Color::Parse(bad)) << bad;
  EXPECT_EQ(Color::Parse("#1280fe")->Hex(), "1280FE");
}

TEST(Chance, KeepsToItsBoundsAndRepeatsWithASeed) {
  Chance::Seed(7);
  std::set<int> seen;
  for (int i = 0; i < 1000; i++) seen.insert(Chance::Whole(-2, 3));
  EXPECT_EQ(seen, (std::set<int>{-2, -1, 0, 1, 2}));
  EXPECT_EQ(Chance::Whole(5, 5), 5);
  EXPECT_EQ(Chance::Whole(5, 2), 5);
  for (int i = 0; i < 1000; i++) {
    float value = Chance::Real(3, -1);
    EXPECT_TRUE(value >= -1 && value <= 3);
    EXPECT_TRUE(Chance::Percent(100));
    EXPECT_FALSE(Chance::Percent(0));
  }
  EXPECT_EQ(Chance::Pick(std::vector<std::string>{}), "");
  Chance::Seed(7);
  uint64_t first = Chance::Bits();
  Chance::Seed(7);
  EXPECT_EQ(first, Chance::Bits());
}

TEST(Log, FoldsWhatRepeatsAndTellsNewLinesOnce) {
  Log::Clear();
  std::vector<std::string> heard;
  int id = Log::Listen([&](const Log::Line& line) {
    heard.push_back(line.text);
    Log::Info("heard ", line.text);
  });
  for (int i = 0; i < 3; i++) {
    Log::Warning("no tree");
    Log::Error("no tree");
  }
  Log::Unlisten(id);
  Log::Info("the end");
  EXPECT_EQ(heard, (std::vector<std::string>{"no tree", "no tree"}));
  EXPECT_EQ(Log::Lines().front().times, 3);
  EXPECT_EQ(Log::Count(Log::Level::Error), 3);
  for (int i = 0; i < 2000; i++) Log::Info("line ", i);
  EXPECT_EQ(Log::Lines().size(), 1000u);
  Log::Clear();
}
