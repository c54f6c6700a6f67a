#include "engine/input/inject.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "world/fishing/fishing_area_active.h"
#include "world/fishing/gui_fishing.h"
#include "world/yard_test.h"

class FishingTest : public YardTest {
 protected:
  void SetUp() override {
    YardTest::SetUp();
    spot_ = Find::First<FishingAreaActive>();
    spot_->Fishs = {item("FISH")};
    standAt(spot_->object().Position().x);
    game_->Send("Hold", "BETE");
    frames(60);
  }
  void cast() {
    spot_->Fishing();
    spot_->fishPowerMax = 20;
    for (int i = 0; i < 120 && !spot_->isFightingFish; ++i) frames(1);
    ASSERT_TRUE(Quorvel.HUD->IsFishing());
  }

  Ref<FishingAreaActive> spot_;
};

TEST_F(FishingTest, PullingLandsTheFishSooner) {
  cast();
  for (int pulls = 0; pulls < 15; ++pulls) Quorvel.HUD->FishingGUI->Hook();
  frames(90);
  EXPECT_EQ(owned("FISH"), 0);
  frames(15);
  EXPECT_EQ(owned("FISH"), 1);
  EXPECT_FALSE(Quorvel.HUD->IsFishing() || player().IsFishing);
}

// The pond at home lies beside the way to the paddy.
TEST_F(FishingTest, TheKeyThatPullsOpensNoDoorAndUsesNoSkill) {
  Inject::ReadKeyTable();
  game_->Send("Master", 3);
  cast();
  Quorvel.HUD->OpenJobLevelUp();
  EXPECT_FALSE(Quorvel.HUD->IsDialogOpenned());
  Quorvel.HUD->Interactives->ReloadAllTrigger();
  frames(30);
  for (int i = 0; i < 5; ++i) {
    Inject::HoldKey("E");
    frames(2);
    Inject::ReleaseKey("E");
    frames(2);
  }
  EXPECT_FALSE(Quorvel.playerManager->IsTravelling());
}

TEST_F(FishingTest, EveryWayOutOfAFightFreesThePlayer) {
  const std::function<void()> ways[] = {[] { Quorvel.HUD->FishingGUI->Cancel(); }, [&] { game_->Send("Hold", "AXE"); },
                                        [&] { standAt(kField); }};
  for (const auto& way : ways) {
    game_->Send("Hold", "BETE");
    frames(60);
    cast();
    frames(2);
    way();
    frames(90);
    EXPECT_FALSE(Quorvel.HUD->IsFishing() || player().IsFishing);
  }
  EXPECT_EQ(owned("FISH"), 0);
}

TEST_F(FishingTest, SkillsTurnTheCatchAndAnEmptyTableGivesNothing) {
  spot_->Fishs = {item("OLDSHOE")};
  bag().SkilledValue.SkillFishingJunkDecrease = 2;
  spot_->FishingCompleted();
  bag().SkilledValue.SkillGoldFishPercent = 2;
  spot_->FishingCompleted();
  spot_->Fishs.clear();
  spot_->FishingCompleted();
  EXPECT_EQ(owned("FISH"), 1);
  EXPECT_EQ(owned("FISH2"), 1);
  EXPECT_EQ(spot_->fishCount, 2);
}
