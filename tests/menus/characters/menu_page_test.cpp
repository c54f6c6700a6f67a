#include "characters/looks/player_appearance.h"
#include "core/store/save_tool.h"
#include "game_test.h"
#include "menus/characters/gui_character_start.h"
#include "menus/gui_mainmenu.h"
#include "persistence/game/character_manager.h"

// The real page, with the game's own data.
class MenuPageTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    openGame();
  }
};

TEST_F(MenuPageTest, OnlyAWinnerHasTheWinnersButton) {
  for (const char* uid : {"ANN", "BEN"}) Quorvel.character->RegisterPlayer(uid, "1,1,1", uid, 0);
  SaveTool::SetInt("ANN_COMPLETED_SIMPLE", 3);
  SaveTool::SetInt("ANN_COMPLETED", 3);
  ASSERT_TRUE(Scenes::Load("menu"));
  frames(10);
  Find::First<GUIMainmenu>()->OpenPage("Start");
  frames(90);
  const Ref<GUICharacterStart> page = Find::First<GUICharacterStart>();
  for (const auto& [uid, isWinner] : {std::pair("BEN", false), {"ANN", true}, {"BEN", false}}) {
    ASSERT_EQ(page->Shown()->UID, uid);
    EXPECT_EQ(IsShown(page->Previewer->WinnerButton), isWinner);
    EXPECT_EQ(bool(Find::Named("WinnerBrutalityFinal")), isWinner);
    page->ChangeLoad(1);
    frames(60);
  }
}
