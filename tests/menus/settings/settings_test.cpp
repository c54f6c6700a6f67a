#include "menus/settings/settings.h"

#include <cmath>

#include "core/store/save_tool.h"
#include "engine/net/web.h"
#include "game_test.h"
#include "menus/settings/gui_option_menu.h"
#include "menus/settings/gui_setting.h"

using SettingsTest = GameTest;

TEST_F(SettingsTest, ANewPlayerGetsTheUsualOnes) {
  Settings::Load();
  EXPECT_TRUE(IsEnglish());
  EXPECT_TRUE(Quorvel.HasFX && Quorvel.AutoPicking && Quorvel.SnapPlant && Quorvel.CharacterPreview);
  EXPECT_TRUE(Quorvel.AdvancedShader);
  EXPECT_FALSE(Quorvel.HasBlood || Quorvel.HasHaptic);
  EXPECT_EQ(Quorvel.SureBetterEquip, 0);
  EXPECT_EQ(Quorvel.FocusSize, 0.5f);
  EXPECT_EQ(Quorvel.SFXVolume, 1);
  EXPECT_EQ(Quorvel.BGMVolume, 0.1f);
  EXPECT_EQ(Quorvel.GUIScale, 1);
  EXPECT_EQ(Clock::PicturesPerSecond(), 60);
  EXPECT_TRUE(SaveTool::HasKey("LANGUAGE"));
}

// What a save of any age may hold, and what the game makes of it.
TEST_F(SettingsTest, ReadsWhatWasStored) {
  struct Case {
    const char* key;
    int stored;
    bool Facade::*value;
    bool expected;
  };
  for (const Case& c :
       {Case{"AUTOPICK", 0, &Facade::AutoPicking, false}, Case{"AUTOPICK", 2, &Facade::AutoPicking, true},
        Case{"FX", -1, &Facade::HasFX, false}, Case{"BLOOD", 1, &Facade::HasBlood, true},
        Case{"HAPTIC", 3, &Facade::HasHaptic, true}, Case{"SNAP", 0, &Facade::SnapPlant, false}}) {
    SaveTool::SetInt(c.key, c.stored);
    Settings::Load();
    EXPECT_EQ(Quorvel.*c.value, c.expected) << c.key << " " << c.stored;
  }
  SaveTool::SetInt("LANGUAGE", 5);
  Settings::Load();
  EXPECT_EQ(Quorvel.Language, GameLanguage::TH);
  EXPECT_EQ(SaveTool::GetInt("LANGUAGE"), 1);
}

TEST_F(SettingsTest, CancelBringsBackWhatWasThere) {
  Ref<GUIOptionMenu> page = thing<GUIOptionMenu>("OptionMenu");
  page->LoadSetting();
  page->EnableAutoPick();
  page->EnableHaptic();
  page->ChangeLanguage();
  EXPECT_FALSE(Quorvel.AutoPicking || IsEnglish());
  page->Cancel();
  EXPECT_TRUE(Quorvel.AutoPicking && IsEnglish());
  EXPECT_EQ(SaveTool::GetInt("HAPTIC"), 1) << "that one counts at once";
  EXPECT_EQ(SaveTool::GetInt("MC_LANGUAGE"), 1);

  page->EnableBlood();
  page->Apply(true);
  Quorvel.HasBlood = false;
  Settings::Load();
  EXPECT_TRUE(Quorvel.HasBlood);
}

TEST_F(SettingsTest, WithinAGameTheyTellWhyNobodyCanSignIn) {
  Web::PretendReachable(false);
  thing<GUISetting>();
  frames(1);
  EXPECT_EQ(Quorvel.IsInternetWarning, 3) << "the connection is lost";
  Web::PretendReachable({});
}
