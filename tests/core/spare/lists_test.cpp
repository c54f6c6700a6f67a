#include "core/spare/lists.h"

#include <gtest/gtest.h>

using Ints = std::vector<int>;

TEST(Lists, GivesChangedCopies) {
  const Ints three{4, 5, 5};
  EXPECT_EQ(Ext::AddNew(Ints{}), Ints{0});
  EXPECT_EQ(Ext::RemoveFirstOf(three, [](int n) { return n == 5; }), (Ints{4, 5}));
  EXPECT_EQ(Ext::RemoveFirstOf(three, [](int, int i) { return i == 0; }), (Ints{5, 5}));
  for (const int outside : {-1, 3}) EXPECT_EQ(Ext::RemoveElementAt(three, outside), three);
}

TEST(Lists, TheEarliestOfEqualsIsTheBest) {
  const Ints numbers{13, 25, 35, 43};
  EXPECT_EQ(Ext::MaxBy(numbers, [](int n) { return n % 10; }), 25);
  EXPECT_EQ(Ext::MinBy(numbers, [](int n) { return n % 10; }), 13);
  EXPECT_EQ(Ext::MinBy(Ints{}, std::identity()), 0);
}

TEST(Lists, NonNullAsksOnceAnItemAndWalk) {
  const Ints numbers{1, 2, 3, 4};
  int asked = 0;
  const auto evens =
      Ext::NonNull(numbers, [&](int n, int i) { return asked++, n % 2 ? std::nullopt : std::optional(i); });
  EXPECT_EQ(asked, 0);
  Ints places;
  Ext::Execute(evens, [&](int i) { places.push_back(i); });
  Ext::Execute(evens);
  EXPECT_EQ(places, (Ints{1, 3}));
  EXPECT_EQ(asked, 8);
}
