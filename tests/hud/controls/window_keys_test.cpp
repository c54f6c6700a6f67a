#include "engine/input/inject.h"
#include "engine/ui/hit_test.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "world/yard_test.h"

class WindowKeysTest : public YardTest {};

TEST_F(WindowKeysTest, TheKeyThatOpensAWindowClosesIt) {
  Inject::ReadKeyTable();
  const auto opens = [&](const char* key) {
    Inject::HoldKey(key);
    frames(6);
    Inject::ReleaseKey(key);
    frames(40);
    return !HitTest::IsStickFree();
  };
  for (const char* key : {"I", "M", "T", "G", "F", "L", "K", "P", "H"}) {
    EXPECT_TRUE(opens(key)) << key;
    EXPECT_FALSE(opens(key)) << key;
  }
  EXPECT_TRUE(opens("M"));
  EXPECT_TRUE(opens("I")) << "another one's";
  EXPECT_FALSE(opens("Escape"));
}

TEST_F(WindowKeysTest, TheSecondOfTwoQuickPressesAnswersNoQuestion) {
  Inject::ReadKeyTable();
  bool isSold = false;
  const auto press = [this] {
    Inject::HoldKey("E"), frames(5);
    Inject::ReleaseKey("E"), frames(15);
  };
  press();
  Quorvel.HUD->PopUp->Asking("Sell all?", [&] { isSold = true; });
  frames(5);
  press();
  EXPECT_FALSE(isSold);
  frames(30);
  press();
  EXPECT_TRUE(isSold);
}
