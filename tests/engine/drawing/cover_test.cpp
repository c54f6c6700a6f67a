#include "engine/drawing/cover.h"

#include <gtest/gtest.h>

static float areaOf(const std::vector<Box>& parts) {
  float sum = 0;
  for (const Box& part : parts) sum += part.size.x * part.size.y;
  return sum;
}

TEST(CoverTest, LeavesOutOnlyWhatIsHidden) {
  const Box screen{{0, 0}, {1280, 720}};
  struct Case {
    const char* name;
    std::vector<Box> solid;
    float leastArea, mostArea;  // of what is still drawn
  };
  const Case cases[] = {
      {"nothing in front", {}, 1280 * 720, 1280 * 720},
      {"all hidden", {{{-10, -10}, {1300, 740}}}, 0, 0},
      {"by two halves that overlap", {{{-10, -10}, {700, 740}}, {{600, -10}, {700, 740}}}, 0, 0},
      {"the lower half", {{{0, 0}, {1280, 360}}}, 1280 * 360, 1280 * 370},
      {"two that meet within a cell", {{{-10, -10}, {511, 740}}, {{501, -10}, {800, 740}}}, 0, 0},
      {"a hole in the middle", {{{300, 200}, {600, 300}}}, 1280 * 720 - 600 * 300, 1280 * 720 - 560 * 270},
      {"a corner that reaches out of sight",
       {{{1000, 500}, {1000, 1000}}},
       1280 * 720 - 280 * 220,
       1280 * 720 - 250 * 200},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    Cover cover;
    cover.Begin(screen.size);
    for (const Box& solid : c.solid) cover.Add(solid);
    std::vector<Box> parts;
    cover.SeenOf({&screen, 1}, parts);
    EXPECT_GE(areaOf(parts), c.leastArea - 1);
    EXPECT_LE(areaOf(parts), c.mostArea + 1);
    for (float x = 3; x < 1280; x += 31)
      for (float y = 3; y < 720; y += 23) {
        const auto holds = [&](const Box& box) { return box.Contains({x, y}); };
        if (std::ranges::any_of(c.solid, holds)) continue;
        EXPECT_EQ(std::ranges::count_if(parts, holds), 1) << x << ", " << y;
      }
  }
}
