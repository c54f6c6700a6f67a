#include "core/game_data.h"
#include "engine/objects/find.h"
#include "game_test.h"
#include "menus/extras/rating.h"
#include "menus/gui_mainmenu.h"
#include "menus/start/preloader.h"
#include "menus/start/title_scene.h"

using LoadingTest = GameTest;

TEST_F(LoadingTest, CountsWhatItLoads) {
  Ref<Preloader> screen = thing<Preloader>();
  screen->PreLoader = Object::Make("Loading");
  EXPECT_EQ(QuorvelPreloader::preloader, screen);
  EXPECT_EQ(screen->GetDataDetail(999), "999 KB.");
  EXPECT_EQ(screen->GetDataDetail(1500), "1.5 MB.");

  screen->SuddenLoad(true);
  frames(2);
  EXPECT_TRUE(screen->PreLoader->IsShown() && Quorvel.IsLoadingLevel);
  Quorvel.IsLoadingLevel = false;
  frames(1);
  EXPECT_FALSE(screen->PreLoader->IsShown());
}

TEST_F(LoadingTest, TheTitleWaitsUntilItMayGoOn) {
  write("scenes/list.json", R"(["boot", "menu"])");
  write("scenes/boot.json", R"({ "objects": [ { "name": "Title", "LoadingScene": { "Active": false } } ] })");
  write("scenes/menu.json", R"({ "objects": [ { "name": "Menu" } ] })");
  Scenes::Load("boot");
  frames(240);
  EXPECT_EQ(Scenes::Current(), "boot");
  Find::First<LoadingScene>()->Active = true;
  frames(30);
  EXPECT_EQ(Scenes::Current(), "menu");
  EXPECT_FALSE(Quorvel.IsLoadingScene);
}

TEST_F(LoadingTest, OnePageOfTheMenuAtATime) {
  Ref<GUIMainmenu> menu = thing<GUIMainmenu>();
  for (const char* name : {"Welcome", "Start"}) menu->Page.push_back(Object::Make(name));
  menu->OpenPage("Start");
  EXPECT_FALSE(menu->Page[0]->IsShown());
  EXPECT_TRUE(menu->Page[1]->IsShown());
  menu->OpenPage("Nowhere");
  EXPECT_FALSE(menu->Page[1]->IsShown());
}

TEST_F(LoadingTest, TheGameAsksForARatingInTheMenu) {
  openGame(false);
  Ref<GUIMainmenu> menu = thing<GUIMainmenu>();
  menu->Rater = thing<RatingDialog>("Rating");
  menu->Rater->object().Hide();
  Quorvel.gameData->RateWhenSuccessGame();
  EXPECT_TRUE(menu->Rater->object().IsShown());
}
