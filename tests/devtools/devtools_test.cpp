#include "core/ext/debug_gui.h"
#include "devtools/auto_play.h"
#include "devtools/cheats/adder_item.h"
#include "devtools/cheats/console_in_game.h"
#include "devtools/read_outs/console.h"
#include "devtools/read_outs/memory_read_outs.h"
#include "devtools/spare/trials.h"
#include "engine/base/texts.h"
#include "engine/storage/save_store.h"
#include "engine/ui/controls.h"
#include "hud/player_hud.h"
#include "outing_test.h"

using DevtoolsTest = OutingTest;

TEST_F(DevtoolsTest, OnlyTheTesterOpensThePanel) {
  for (const auto& [name, opens] : {std::pair("Ann", false), {"ols_jbposj", false}, {"OLS_JBPOSJ", true}}) {
    player().Name = name;
    Quorvel.HUD->OpenCheat();
    frames(1);
    EXPECT_EQ(Quorvel.HUD->CheatElements->IsActive(), opens) << name;
  }
  AdderItem& panel = *Find::First<AdderItem>();
  for (const auto& [count, total] : {std::pair("", 1), {"many", 1}, {"4", 5}}) {
    panel.ItemKey->Set("rose");
    panel.Number->Set(count);
    panel.AddItem();
    EXPECT_EQ(player().Inventory->GetItemNumber("ROSE"), total);
  }
  panel.GodToggle();
  panel.Dead();
  EXPECT_FALSE(player().IsAlive);
}

TEST_F(DevtoolsTest, CodesNeedThePasswordAndAreNeverLogged) {
  const auto enter = [&](const char* typed) {
    const Ref<ConsoleInGame> console = thing<ConsoleInGame>();
    console->InputField = thing<TextField>();
    console->InputField->Text = typed;
    const int32_t before = player().Inventory->Money;
    console->Apply();
    return player().Inventory->Money - before;
  };
  EXPECT_EQ(enter("ZYZ_VWVBE_"), 0);
  write("other/settings.json", R"({ "codePassword": "317" })");
  Storage::SetFolder((folder_ / "other").string());
  EXPECT_EQ(enter("ZYZ_VWVBE_316"), 0);
  EXPECT_EQ(enter("ZYZ_VWVBE_317"), 1000000);
  enter("so TXV_VNUZV_317 then");
  EXPECT_TRUE(Quorvel.Cheated);
  for (const Log::Line& line : Log::Lines()) EXPECT_FALSE(Texts::Contains(line.text, "VWVBE"));
}

TEST_F(DevtoolsTest, TheAutomaticPlayerFightsAndTravels) {
  goToEmptyField();
  put("NPCS/RAT", 30);
  AutoPlay& bot = *Find::First<AutoPlay>();
  bot.StarterKit();
  bot.StartPlay();
  EXPECT_TRUE(within(600, [&] { return bot.KillsCount > 0; }));  // it jumps a lot, and usually needs half a minute
  EXPECT_EQ(player().Status.Point, 0);

  bot.KillsCount = 9;
  EXPECT_TRUE(within(60, [] { return Scenes::Current() != "skillfield"; }));
  bot.PreventScene = Scenes::List();
  seconds(30);  // with nowhere to go it must not hang
}

TEST_F(DevtoolsTest, TheConsoleKeepsTheLastThousandLinesWithTheirNumbers) {
  Console& console = *Console::OfGame();
  console.EnableConsole();
  console.ClearConsole();
  for (const char* message : {"a", "a", "a", "b"}) console.HandleLog(message, "", Log::Level::Info);
  Log::Warning("unseen");
  ASSERT_EQ(console.ShownLogs().size(), 2u);
  EXPECT_EQ(console.ShownLogs()[1]->number, 3u);
  for (int i = 0; i < 1200; i++) Log::Info(i);
  EXPECT_EQ(console.logs.size(), 1000u);
  EXPECT_EQ(console.logs.back().number, 1203u);
}

TEST_F(DevtoolsTest, WhatIsDrawnOrLeftBehindComesAndGoes) {
  DebugGUI::DrawCircle({}, Colors::Red, 0.1f, 1, 4, 0.2f);
  const Ref<LineDrawing> circle = Find::All<LineDrawing>().back();
  const Ref<DestroyTest> trial = thing<DestroyTest>();
  trial->Spawner = Templates::Load("Developer/Text");
  frames(2);
  ASSERT_EQ(circle->Points.size(), 5u);
  EXPECT_NEAR(circle->Points[1].x, 1, 1e-5);
  frames(40);
  EXPECT_FALSE(circle);
  EXPECT_TRUE(std::ranges::count(Log::Lines(), "<color=red>Destroy</color> Thing", &Log::Line::text));
}

TEST(MemoryReadOuts, NameTheirUnits) {
  EXPECT_EQ(MemoryViewer::FormatFileSize(1023), "1023 Bytes");
  EXPECT_EQ(MemoryViewer::FormatFileSize(1536), "1.5 KB");
  EXPECT_EQ(MemoryStatsScript::byteToUnit(int64_t{1536} << 20), "<color=yellow>1.50</color> GB.");
}
