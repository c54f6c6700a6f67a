#include "characters/looks/player_appearance.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/device/device.h"
#include "engine/ui/controls.h"
#include "game_test.h"
#include "hud/panels/gui_pop_up.h"
#include "menus/characters/character_previews.h"
#include "menus/characters/frame_drawing.h"
#include "menus/characters/gui_character_creator.h"
#include "menus/characters/gui_character_start.h"
#include "persistence/game/character_manager.h"

// The two pages with a figure each, as bare as they work.
class CharactersTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    manager(Quorvel.character);
    manager(Quorvel.playerManager);
    manager(Quorvel.sceneLoader);
    Quorvel.character->Faces.resize(15);
    Quorvel.character->Eyes.resize(6);
    Quorvel.character->Hairs.resize(18);
    start_ = thing<GUICharacterStart>("Start");
    start_->Previewer = thing<PlayerAppearance>("Figure");
    start_->CharacterName = thing<Label>();
    start_->TimeText = thing<Label>();
    creator_ = thing<GUICharacterCreator>("CreateCharacter");
    creator_->Preview = thing<PlayerAppearance>("Figure");
    creator_->Name = thing<TextField>("Name");
    creator_->Tutorial = Object::Make("Hint");
    creator_->CharacterStarter = start_;
    creator_->ResetAllCharacter();
  }
  void add(const std::string& name, int level) {
    Quorvel.character->RegisterPlayer(name, "1,2,3", name, 0);
    SaveTool::SetInt(name + "_LEVEL", level);
  }
  void spendAll() {
    start_->OnCreateCharacter();
    for (int i = 0; i < 11; i++) creator_->UpSTR(1);
  }
  Ref<GUICharacterStart> start_;
  Ref<GUICharacterCreator> creator_;
};

TEST_F(CharactersTest, LooksGoRound) {
  PlayerAppearance& figure = *creator_->Preview;
  creator_->ChangeFace(-1);
  EXPECT_EQ(figure.Face, 14);
  creator_->ChangeFace(1);
  EXPECT_EQ(figure.Face, 0);
  creator_->ChangeHair(-1);
  EXPECT_EQ(figure.Hair, 11) << "the last six must be bought";
  creator_->ChangeHair(1);
  EXPECT_EQ(figure.Hair, 0);
}

TEST_F(CharactersTest, PointsAreSpentAndTakenBack) {
  spendAll();
  EXPECT_EQ(Quorvel.character->StartPoint, 0);
  EXPECT_EQ(Quorvel.character->STR, 10);
  creator_->UpAGI(-1);
  EXPECT_EQ(Quorvel.character->AGI, 0);
  creator_->UpSTR(-1);
  EXPECT_EQ(Quorvel.character->StartPoint, 1);
}

TEST_F(CharactersTest, TheHardWaysOfLife) {
  EXPECT_EQ(Quorvel.GameMode, 0);
  creator_->SelectedGameMode(true);
  EXPECT_EQ(Quorvel.GameMode, 1);
  creator_->ChooseAdvanced();
  EXPECT_EQ(Quorvel.GameMode, 3);
  creator_->ChooseAdvanced();
  EXPECT_EQ(Quorvel.GameMode, 1);
  creator_->SelectedGameMode(true);
  EXPECT_EQ(Quorvel.GameMode, 0);
}

TEST_F(CharactersTest, OneLifeWarnsOnceAndCanBeSwitchedBack) {
  manager(Quorvel.gameData);
  const Ref<GUIPopUp> warning = Quorvel.gameData->PopUpDialog = thing<GUIPopUp>("Warning");
  const auto choose = [&] {
    warning->object().Hide();
    creator_->SelectedGameMode(true);
    return std::pair(Quorvel.GameMode, warning->object().IsShown());
  };
  creator_->Name->Select();
  EXPECT_EQ(choose(), std::pair(1, true));
  EXPECT_FALSE(creator_->Name->IsSelected()) << "what is typed now isn't meant for it";
  warning->Yes();
  EXPECT_EQ(Quorvel.GameMode, 1);
  EXPECT_EQ(choose(), std::pair(0, false));
}

TEST_F(CharactersTest, WhoLeavesThePageCanStartLater) {
  add("A", 1);
  start_->Reload();
  Device::SetClipboard("a recipe");
  start_->StartGame();
  start_->object().Hide();
  frames(60);
  EXPECT_FALSE(Quorvel.IsPlaying);
  start_->object().Show();
  frames(60);
  start_->StartGame();
  frames(60);
  EXPECT_TRUE(Quorvel.IsPlaying);
  EXPECT_EQ(Device::Clipboard(), "a recipe");
}

TEST_F(CharactersTest, OnlyAWholeCharacterIsMade) {
  start_->OnCreateCharacter();
  creator_->Name->Set("Kla");
  creator_->Create();
  EXPECT_TRUE(creator_->Tutorial->IsShown()) << "points are left";
  EXPECT_FALSE(Quorvel.IsNewPlayer);
  spendAll();
  creator_->Name->Set("");
  creator_->Create();
  EXPECT_TRUE(Quorvel.character->GetPlayers().empty());

  creator_->Name->Set("Kla");
  creator_->ChangeEye(1);
  creator_->Create();
  const std::vector<CharacterSet> all = Quorvel.character->GetPlayers();
  ASSERT_EQ(all.size(), 1u);
  EXPECT_EQ(all[0].NAME, "Kla");
  EXPECT_EQ(all[0].APPEARANCE, "0,1,0");
  EXPECT_EQ(SaveTool::GetInt(all[0].UID + "_STR"), 11);
  frames(60);
  ASSERT_TRUE(start_->Shown());
  EXPECT_EQ(start_->Shown()->UID, all[0].UID);
}

TEST_F(CharactersTest, PagesThroughTheCharacters) {
  add("A", 0);
  add("B", 12);
  SaveTool::SetFloat("B_TIME", 90125);
  SaveTool::SetInt("CHARINDEX", 99);  // of a list that was longer once
  frames(60);
  ASSERT_TRUE(start_->Shown());
  EXPECT_EQ(start_->Shown()->UID, "A");
  EXPECT_EQ(start_->CharacterName->Text, "A");
  EXPECT_EQ(start_->TimeText->Text, "");
  start_->ChangeLoad(-1);
  EXPECT_EQ(start_->CharacterName->Text, "B<color=#292d10>.</color><color=yellow>12</color>");
  EXPECT_EQ(start_->TimeText->Text, "25:02:05") << "more than a day";
  EXPECT_EQ(Quorvel.playerManager->PlayerUID, "B");
  start_->ChangeLoad(1);
  EXPECT_EQ(start_->Shown()->UID, "A");
}

// Whoever looked at a newcomer first must not send an old character home.
TEST_F(CharactersTest, OnlyNewcomersBeginAtHome) {
  add("NEW", 1);
  add("OLD", 1);
  SaveTool::SetString("StayingScene_OLD", "village");
  SaveTool::SetInt("CHARINDEX", 0);
  frames(60);
  EXPECT_TRUE(Quorvel.IsNewPlayer);
  start_->ChangeLoad(1);
  EXPECT_FALSE(Quorvel.IsNewPlayer);
  EXPECT_EQ(Quorvel.sceneLoader->StayingScene, "village");
}

TEST_F(CharactersTest, TellsWhatOneIsBestAt) {
  Ref<ShowTypeOfCharacter> sign = thing<ShowTypeOfCharacter>();
  sign->IconRenderer = thing<Image>();
  sign->TypeText = thing<Label>();
  Quorvel.Language = GameLanguage::EN;
  struct Case {
    int strength, agility, wits;
    const char* best;
  };
  int number = 0;
  for (const Case& c : {Case{10, 10, 10, "Intelligent"}, Case{12, 12, 5, "Agility"}, Case{13, 12, 12, "Strength"}}) {
    sign->Set.UID = Str("C", number++);
    SaveTool::SetInt(sign->Set.UID + "_STR", c.strength);
    SaveTool::SetInt(sign->Set.UID + "_AGI", c.agility);
    SaveTool::SetInt(sign->Set.UID + "_INT", c.wits);
    frames(1);
    EXPECT_EQ(sign->TypeText->Text, c.best);
  }
}

TEST_F(CharactersTest, TheBackdropForgetsWhatCameTooLate) {
  Ref<FrameDrawing> frame = thing<FrameDrawing>();
  frame->CanvasDrawing = thing<Sprite>();
  const unsigned char white[4] = {255, 255, 255, 255};
  const Picture village = Picture::FromPixels("village", 1, 1, white);
  frame->Drawed = {{"village", village}};
  frame->ApplyDrawScene("");
  frame->ApplyDrawScene("village");
  frames(30);
  EXPECT_FALSE(frame->CanvasDrawing->Image) << "there is nobody to show a place for";
  frame->ResetNull();
  frame->ApplyDrawScene("village");
  frames(30);
  EXPECT_EQ(frame->CanvasDrawing->Image, village);
}
