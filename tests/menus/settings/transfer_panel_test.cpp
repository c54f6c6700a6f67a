#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "engine/device/device.h"
#include "game_test.h"
#include "hud/panels/gui_pop_up.h"
#include "menus/settings/apply_save_data.h"

// The game's root without what it does at the start and in every frame.
class QuietRoot : public GameData {
 public:
  void started() override {}
  void frame() override {}
  void lateFrame() override {}
};
DESCRIBE(QuietRoot, GameData) {}

// Moves a save from this device to itself, with everything changed in between.
class TransferPanelTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    root_->Add<QuietRoot>()->PopUpDialog = thing<GUIPopUp>();
    panel = thing<ApplySaveData>();
    panel->ButtonForPaste = Object::Make("Paste");
    SaveTool::SetString("CHAR", "6A1F0000-1-2,");
    SaveTool::SetString("6A1F0000-1-2_NAME", "Anong");
    SaveTool::SetInt("LANGUAGE", 1);
    panel->Copy();
    SaveTool::SetString("6A1F0000-1-2_NAME", "Boon");
    SaveTool::SetInt("LANGUAGE", 0);
  }
  void apply() {
    frames(20);
    panel->Apply();
    if (Quorvel.gameData->PopUpDialog->callBack1Tmp) Quorvel.gameData->PopUpDialog->callBack1Tmp();
    frames(200);
  }
  Ref<ApplySaveData> panel;
};

TEST_F(TransferPanelTest, TakesWhatWasCopied) {
  std::string id = Quorvel.SaveID;
  apply();
  EXPECT_EQ(SaveTool::GetString("6A1F0000-1-2_NAME"), "Anong");
  EXPECT_EQ(SaveTool::GetInt("LANGUAGE"), 0) << "the device's own";
  EXPECT_EQ(SaveTool::GetInt("6A1F0000-1-2_CHAR_COPY_COUNT"), 1);
  EXPECT_NE(Quorvel.SaveID, id);
  EXPECT_EQ(Device::Clipboard(), "");
  EXPECT_FALSE(panel->object().IsShown());
  EXPECT_TRUE(Quorvel.gameData->PreloadID.empty());
}

TEST_F(TransferPanelTest, ChangesNothingForATextThatIsNotWhole) {
  std::string text = Device::Clipboard();
  std::string changed = text;
  changed[text.size() / 2] = changed[text.size() / 2] == 'A' ? 'B' : 'A';
  for (const std::string& bad : {text.substr(0, text.size() - 44), changed, std::string("hello")}) {
    Device::SetClipboard(bad);
    apply();
    EXPECT_EQ(SaveTool::GetString("6A1F0000-1-2_NAME"), "Boon");
    EXPECT_FALSE(panel->Working);
    EXPECT_TRUE(Quorvel.gameData->PreloadID.empty()) << "the player isn't locked out";
  }
}

TEST_F(TransferPanelTest, OffersOnlyWhatMayBeASave) {
  frames(20);
  EXPECT_TRUE(panel->ButtonForPaste->IsShown());
  for (const std::string& other : {std::string(), Device::Id()}) {
    Device::SetClipboard(other);
    frames(20);
    EXPECT_FALSE(panel->ButtonForPaste->IsShown()) << other;
  }
}
