#include "core/ext/record.h"

#include <gtest/gtest.h>

namespace {
struct Crate {
  std::string Key, Data;
  Vec3 Place;
  bool IsOpen = false;
  int64_t Since = 7;
  std::vector<std::string> Tags;
  std::optional<float> Wear;
  std::string Owner = "nobody";

  static auto Stored(auto& r) { return std::tie(r.Key, r.Data, r.Place, r.IsOpen, r.Since, r.Tags, r.Wear, r.Owner); }
};

std::string textOf(const Crate& crate, size_t always) { return Record::Write(Crate::Stored(crate), ';', always); }
}  // namespace

TEST(RecordTest, WhatIsWrittenReadsBack) {
  const Crate crate{"BOX", "3,x|y#", {1.5f, 0, -2}, true, 5400, {"A", "B"}, 0.25f, "JAY"};
  const std::string text = "BOX;3,x|y#;1.5,0,-2;True;5400;A|B|;0.25;JAY";
  EXPECT_EQ(textOf(crate, 3), text);
  EXPECT_EQ(textOf(Record(text, ';').As<Crate>(), 3), text);
}

TEST(RecordTest, WhatAnOlderRecordLacksStaysAsItIs) {
  const auto crate = Record("BOX;;2,x", ';').As<Crate>({.Data = "old", .IsOpen = true});
  EXPECT_EQ(crate.Data, "");
  EXPECT_EQ(crate.Place.x, 2);
  EXPECT_TRUE(crate.IsOpen);
  EXPECT_EQ(crate.Since, 7);
  EXPECT_FALSE(crate.Wear);
  EXPECT_EQ(crate.Owner, "nobody");
}

TEST(RecordTest, OnlyEmptyFieldsAtTheEndAreLeftOut) {
  Crate crate{.Key = "BOX", .Owner = ""};
  EXPECT_EQ(textOf(crate, 5), "BOX;;0,0,0;False;7");
  EXPECT_EQ(textOf(crate, 7), "BOX;;0,0,0;False;7;;");
  crate.Owner = "JAY";
  EXPECT_EQ(textOf(crate, 5), "BOX;;0,0,0;False;7;;;JAY");
}
