#include "core/ext/panels.h"
#include "engine/input/inject.h"
#include "hud/player_hud.h"
#include "items/screens/gui_items_loader.h"
#include "world/yard_test.h"

class PadListsTest : public YardTest {
 protected:
  void strike() {
    Inject::HoldKey("J");
    frames(3);
    Inject::ReleaseKey("J");
    frames(15);
  }
};

TEST_F(PadListsTest, WhoeverFightsOnWhileTheBagOpensUsesNothingThere) {
  Inject::ReadKeyTable();
  bag().Clear();
  give("SHIRT", 1);
  strike();
  Inject::HoldKey("I");
  strike();
  Inject::ReleaseKey("I");
  for (int i = 0; i < 5; ++i) strike();
  ASSERT_TRUE(IsOpen(Quorvel.HUD->inventory1));
  EXPECT_FALSE(bag().IsEquiped("SHIRT"));
  frames(20);
  strike();
  EXPECT_TRUE(bag().IsEquiped("SHIRT"));
}
