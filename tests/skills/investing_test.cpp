#include "core/clock/game_timer.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"
#include "outing_test.h"
#include "skills/jobs/merchant/investing/gui_invester.h"
#include "skills/jobs/merchant/investing/invest_widgets.h"

class InvestingTest : public OutingTest {
 protected:
  static GUIInvester& market() { return *Quorvel.HUD->InvesterSkillDialog; }
  static int32_t& money() { return player().Inventory->Money; }
  void open() {
    Quorvel.HUD->OpenInvester({});
    frames(2);
  }
  static void stakeOn(int32_t sector, int32_t stake) {
    market().LookGraph(sector);
    market().SellPrice = stake;
  }
};

TEST_F(InvestingTest, ABetIsPaidOnceSettledNextDayAndSaved) {
  money() = 60'000'000;
  open();
  for (const auto& [sector, stake] : {std::pair(0, 20'000'001), {1, 1000}, {2, 500}}) {
    stakeOn(sector, stake);
    market().PressUp();
    market().PressDown();
  }
  market().CancelAllIn();
  market().CancelAllIn();
  EXPECT_EQ(money(), 60'000'000 - 20'001'001);
  market().UISaveGame();
  EXPECT_EQ(SaveTool::GetString("ANN_ALLINS"), "1&1&0&0&0&0&0&");
  EXPECT_EQ(SaveTool::GetString("ANN_TPRICES"), "20000001&1000&500&0&0&0&0&");

  market().Investings[0].Points.back().Close = 19;   // must rise
  market().Investings[1].Points.back().Close = 151;  // must fall
  market().CloseTrader();
  open();
  EXPECT_EQ(market().Investings[0].Points.size(), 9u) << "one candle a day";
  market().CloseTrader();
  Quorvel.gameData->VarFarm = 7;
  Quorvel.timer->TimeTravel(3 * Quorvel.timer->SecPerDay);
  seconds(2);
  open();
  EXPECT_EQ(market().Investings[0].Points.size(), 10u);
  EXPECT_EQ(money(), 60'000'000 - 20'001'001 + 20'400'001);
  EXPECT_EQ(SaveTool::GetString("ANN_ALLINS"), "0&0&0&0&0&0&0&");
  EXPECT_EQ(Quorvel.gameData->VarFarm, 0);
  for (int day = 0; day < 20; day++) market().AddMoreGraph();
  EXPECT_EQ(market().Investings[0].Points.size(), 16u);
}

TEST_F(InvestingTest, TheMarketTakesBetsAtAnyPriceAndFollowsThePlayersDoings) {
  open();
  const struct {
    float close, farmed;
    bool rises;
  } rows[] = {{19, 0, true}, {151, 1000, false}, {20, 100, true}, {150, 100, true}};
  for (const auto& row : rows)
    for (int time = 0; time < 30; ++time) {
      money() = 400;
      market().Investings[0].Points.back().Close = row.close;
      Quorvel.gameData->VarFarm = row.farmed;
      stakeOn(0, 400);
      frames(1);
      ASSERT_TRUE(market().InputPanel->IsShown());
      row.rises ? market().PressUp() : market().PressDown();
      market().AddMoreGraph();
      ASSERT_EQ(money(), 408) << "at " << row.close;
    }
}

TEST_F(InvestingTest, SavedMoneyAndSavedBetsAlwaysAgree) {
  money() = 1000;
  open();
  stakeOn(0, 400);
  market().PressUp();
  Quorvel.playerManager->SaveAllInventory();
  EXPECT_EQ(SaveTool::GetString("ANN_ALLINS"), "1&0&0&0&0&0&0&") << "or the stake is lost when the game is killed";
  market().CancelAllIn();
  Quorvel.playerManager->SaveAllInventory();
  EXPECT_EQ(SaveTool::GetString("ANN_ALLINS"), "0&0&0&0&0&0&0&") << "or it can be taken back again";
}

TEST_F(InvestingTest, EachCharacterHasAMarketAndADamagedOneStillOpens) {
  market().UISaveGame();
  EXPECT_FALSE(SaveTool::HasKey("ANN_CANDLES")) << "never opened";
  SaveTool::SetString("ANN_CANDLES", "100/120/131/94&#junk&1/2&##########1/1/1/1&#");
  SaveTool::SetString("ANN_ALLINS", "1&1&");
  SaveTool::SetString("ANN_TPRICES", "5&5&5&");
  const int32_t before = money();
  open();
  EXPECT_EQ(market().Investings[0].Points.size(), 2u);
  EXPECT_EQ(market().Investings[1].Points.size(), 9u);
  EXPECT_EQ(money(), before);

  market().CloseTrader();
  Quorvel.playerManager->PlayerUID = "BEN";
  market().OnEnterGame();
  market().UISaveGame();
  EXPECT_FALSE(SaveTool::HasKey("BEN_CANDLES"));
  open();
  EXPECT_EQ(market().Investings[0].Points.size(), 9u);
}

TEST_F(InvestingTest, TheStakeIsAtLeastOneAndAtMostTheMoney) {
  money() = 1500;
  open();
  market().LookGraph(0);
  for (const auto& [typed, shown] : {std::pair("2000", "1,500"), {"abc", "1"}, {"-4", "1"}, {"1200", "1,200"}}) {
    market().InputPrice->Set(typed);
    market().EndEdited();
    EXPECT_EQ(market().InputPrice->Text, shown);
  }
  EXPECT_FALSE(SaveTool::HasKey("ANN_TSTARTP"));
  frames(70);
  EXPECT_EQ(SaveTool::GetInt("ANN_TSTARTP"), 1200);
  EXPECT_EQ(market().GraphLoader->Canvas->Width(), 180);
}
