#include "core/map/warp_loader.h"
#include "engine/input/inject.h"
#include "engine/ui/controls.h"
#include "engine/ui/hit_test.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/screens/gui_items_loader.h"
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
  travel("myhouse");
  EXPECT_TRUE(opens("I"));
  EXPECT_FALSE(opens("I")) << "nothing else has been shown since the place came out of the dark";
  EXPECT_TRUE(opens("I"));
  Quorvel.HUD->inventory1->SortCompletedThings(true);  // as one turns a page
  frames(5);
  EXPECT_FALSE(opens("I"));
  EXPECT_TRUE(opens("L"));
  Quorvel.HUD->CloseAll();
  Quorvel.HUD->PopUp->Asking("Give it up?", [] {});
  frames(5);
  EXPECT_TRUE(opens("L")) << "it didn't open the question";
  EXPECT_FALSE(opens("Escape"));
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
  const std::function<void()> questions[] = {
      [&] { Quorvel.HUD->PopUp->Asking("Sell all?", [&] { isSold = true; }); },
      [&] { Quorvel.HUD->tradeNumDialog->AskingTrade("Sell", {}, {}, false, [&](int32_t) { isSold = true; }); }};
  for (const auto& ask : questions) {
    isSold = false;
    press();
    ask();
    frames(5);
    press();
    EXPECT_FALSE(isSold);
    frames(30);
    press();
    EXPECT_TRUE(isSold);
    frames(30);
  }
}

TEST_F(WindowKeysTest, WhoeverSteersToNoAtOnceSaysNo) {
  Inject::ReadKeyTable();
  bool isSold = false;
  for (const auto& [way, wait] : {std::pair("Right", 3), {"Left", 3}, {"Left", 60}}) {  // "OK" lies at the right
    Inject::Press({640, 500}), frames(3);
    Inject::Release(), frames(3);
    Quorvel.HUD->PopUp->Asking("Sell all?", [&] { isSold = true; });
    frames(wait);
    for (const char* key : {way, "Return"}) {
      Inject::HoldKey(key), frames(5);
      Inject::ReleaseKey(key), frames(5);
    }
    EXPECT_FALSE(isSold);
    EXPECT_EQ(Quorvel.HUD->PopUp->object().IsShown(), way == std::string("Right")) << "who still walks gets nowhere";
    frames(30);
  }
}

TEST_F(WindowKeysTest, WhoeverSteersAtOnceAmongJourneysGoesThere) {
  Inject::ReadKeyTable();
  for (const auto& [way, use, goal] : {std::tuple("Pad dpup", "Pad a", "home"), {"Down", "Return", "market"}}) {
    Quorvel.HUD->WarpListOpen({{"Village", "village", "home_village"}, {"Market", "market", "village_market"}}, false);
    frames(12);
    for (const char* key : {way, use}) {
      Inject::HoldKey(key), frames(15);
      Inject::ReleaseKey(key), frames(5);
    }
    frames(30);
    settle();
    EXPECT_EQ(Scenes::Current(), goal);
    EXPECT_FALSE(Quorvel.HUD->WarpLoad->object().IsShown());
  }
}

TEST_F(WindowKeysTest, NobodyGivesUpAJobUnread) {
  Inject::ReadKeyTable();
  bool isGone = false;
  for (const bool isTapped : {false, true}) {
    Quorvel.Asking(
        "Give up your job?", [&] { isGone = true; }, "Give it up", Colors::Red, {}, "Keep it", Colors::Green);
    if (isTapped) Inject::Press({640, 500}), frames(3), Inject::Release(), frames(60);
    for (const char* key : {"Right", "Return", "Escape"}) {
      Inject::HoldKey(key), frames(5);
      Inject::ReleaseKey(key), frames(5);
      EXPECT_FALSE(isGone) << key;
    }
    frames(60);
  }
}

// The whistle comes back where one has pressed it, and there the thumb may steer by now.
TEST_F(WindowKeysTest, AButtonThatComesUnderTheThumbIsNoWindow) {
  const Ref<Object> whistle = Quorvel.HUD->CallingButton->object();
  Inject::Press(UiPlaces::OnScreen(*whistle).Around().Center(), 1);
  frames(5);
  Quorvel.save->BikeUID.push_back({.UID = "1", .Key = "HORSE"});
  frames(30);
  ASSERT_TRUE(whistle->IsActive());
  Inject::Press(UiPlaces::OnScreen(Quorvel.HUD->ButtonJump->object()).Around().Center(), 2);
  frames(12);
  EXPECT_FALSE(player().IsGround);
}
