#include "hud/player_hud.h"

#include "characters/player/player_character.h"
#include "core/store/save_tool.h"
#include "engine/ui/controls.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/hud_test.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/widgets/value_bar.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_items_loader.h"
#include "menus/settings/gui_setting.h"
#include "world/interaction/interactive_trigger.h"

TEST_F(PlayerHudTest, ShowsTheCharacter) {
  player->HealthPoint = 25;
  player->Status.Level = 7;
  player->Status.Energy = 30;
  player->Status.EnergyMax = 60;
  player->Inventory->Money = 1250;
  frames(2);
  EXPECT_FLOAT_EQ(hud->HPBar->Bar->Width(), hud->HPBar->BarBG->Width() / 4);
  EXPECT_FLOAT_EQ(hud->EnergyBar->Bar->Width(), hud->EnergyBar->BarBG->Width() / 2);
  EXPECT_EQ(hud->LevelNumber->Text, "7");
  EXPECT_EQ(hud->MainMoneyText->Text, "1,250");
  player->HealthPoint = 1000025;  // as in the frame of a new level
  frames(1);
  EXPECT_EQ(hud->HPBar->CustomText, "HP 100 / 100");
}

TEST_F(PlayerHudTest, TheBagButtonOpensAndCloses) {
  EXPECT_FALSE(hud->IsDialogOpenned());
  hud->OpenPlayerInventory();
  EXPECT_TRUE(hud->inventory1->object().IsShown());
  EXPECT_TRUE(hud->IsDialogOpenned());
  EXPECT_EQ(hud->lastActive, "OpenPlayerInventory");
  hud->OpenPlayerInventory();
  EXPECT_FALSE(hud->IsDialogOpenned());
  EXPECT_TRUE(hud->TopBar->IsShown());
  hud->CloseAll();  // twice is fine
  hud->PopUp->Asking("Really?");
  EXPECT_TRUE(hud->IsDialogOpenned());
  hud->CloseAll();
  EXPECT_FALSE(hud->IsDialogOpenned());
}

TEST_F(PlayerHudTest, AWindowThatItDoesNotKnowHoldsTheGameUntilItsCrossIsClicked) {
  for (const char* kind : {"GUI/Window", "GUI/WideWindow"}) {
    const Ref<Object> window = Object::Copy(Templates::Load(kind), {}, 0, hud->Canvas->object());
    EXPECT_FALSE(hud->IsDialogOpenned()) << kind;
    window->Show();
    EXPECT_TRUE(hud->IsDialogOpenned()) << kind;
    window->Child("Frame/Close")->Get<Button>()->Click();
    EXPECT_FALSE(window->IsShown()) << kind;
    EXPECT_FALSE(hud->IsDialogOpenned()) << kind;
  }
}

TEST_F(PlayerHudTest, EachCharacterKeepsItsWish) {
  manager(Quorvel.itemManager);
  SaveTool::SetString("FAVORITEITEM_A", "MILK");
  for (const char* uid : {"A", "B"}) {
    player->UID = uid;
    hud->object().Hide();
    hud->object().Show();
    EXPECT_EQ(hud->FavoriteItemKey, uid[0] == 'A' ? "MILK" : "");
  }
}

TEST_F(PlayerHudTest, TheWishsPaperTellsWhatIsLacking) {
  const Ref<ItemData> gold = manager(Quorvel.itemManager)->GetItemDataByItemKey("GOLD");
  const int32_t price = gold->Price * 6 / 5;  // its only seller is dear
  player->Inventory->Money = price - 5;
  hud->SetFavoriteThing(gold);
  frames(2);
  hud->SeeDetailFavorited(hud->FavoriteIcon);
  frames(2);
  EXPECT_EQ(hud->itemDetail->Price->Text, Str(price, " <color=red>-5</color>"));
  EXPECT_TRUE(hud->itemDetail->Price->object().IsActive());
}

TEST_F(PlayerHudTest, TheBlackScreenWaitsAndFades) {
  hud->StartBlack();
  frames(200);
  EXPECT_EQ(hud->BlackTexture->Tint.a, 1);
  hud->BeginFade();
  frames(59);
  EXPECT_EQ(hud->BlackTexture->Tint.a, 1);
  frames(63);
  EXPECT_EQ(hud->BlackTexture->Tint.a, 0);
  frames(1);
  EXPECT_FALSE(hud->BlackTexture->object().IsShown());
}

TEST_F(PlayerHudTest, ADeathTurnsTheScreenGreyUntilLifeReturns) {
  player->HealthPoint = 0;
  frames(20);
  EXPECT_FALSE(hud->DeadGrayScale->object().IsShown());
  frames(15);
  EXPECT_TRUE(hud->DeadGrayScale->object().IsShown());
  Quorvel.GameMode = 2;
  hud->Died();
  EXPECT_FALSE(hud->DiedDialog->IsShown());  // the end has a screen of its own
  Quorvel.GameMode = 0;
  hud->Died();
  EXPECT_TRUE(hud->DiedDialog->IsShown());
  player->HealthPoint = 10;
  frames(1);
  EXPECT_FALSE(hud->DeadGrayScale->object().IsShown());
}

TEST_F(PlayerHudTest, OneNightAfterAnother) {
  const Ref<Object> bed = Object::Make("Bed");
  hud->Sleep(bed);
  EXPECT_TRUE(Quorvel.Sleeping);
  EXPECT_EQ(hud->lastActive, "Sleep");
  frames(70);
  EXPECT_FALSE(Quorvel.Sleeping);  // or nobody could sleep twice in one place
}

TEST_F(PlayerHudTest, PromptsStandOverWhatIsNear) {
  struct {
    float x, distance;
    bool shows;
  } rows[] = {{2, 3, true}, {2.01f, 3, false}, {-4, 5, true}, {1, 1, true}};
  for (const auto& row : rows) {
    const Ref<InteractiveTrigger> trigger = usable(row.x, row.distance);
    hud->Interactives->PlayerInteractiveScaner();
    hud->Interactives->PlayerInteractiveScaner();
    EXPECT_EQ(bool(trigger->ActiveTrigger), row.shows) << row.x << " of " << row.distance;
    EXPECT_EQ(hud->Interactives->object().ChildCount(), row.shows);  // one, however often one looks
    hud->Interactives->ClearInteractiveGUI();
    trigger->object().Destroy();
    frames(1);
  }
}

TEST_F(PlayerHudTest, ATapUsesAThingOnceAndAWindowHidesPrompts) {
  const Ref<InteractiveTrigger> chest = usable(1);
  frames(1);
  hud->Interactives->PlayerInteractiveScaner();
  ASSERT_TRUE(chest->ActiveTrigger);
  chest->ActiveTrigger->Select();
  chest->ActiveTrigger->Select();  // a moving finger does it in every frame
  EXPECT_FALSE(chest->InSpected);
  frames(8);
  EXPECT_TRUE(chest->InSpected);
  EXPECT_FALSE(chest->ActiveTrigger);

  const Ref<InteractiveTrigger> other = usable(-1);
  hud->Interactives->PlayerInteractiveScaner();
  ASSERT_TRUE(other->ActiveTrigger);
  hud->PopUp->Asking("Really?");
  frames(1);
  EXPECT_FALSE(other->ActiveTrigger);
}

TEST_F(PlayerHudTest, ATrainingTakesASecondUnlessAWindowOpens) {
  hud->AddingStatus(2, 7.5f);
  frames(55);
  EXPECT_EQ(player->Status.INTExp, 0);
  frames(10);
  EXPECT_EQ(player->Status.INTExp, 7.5f);
  EXPECT_FALSE(hud->AddingValue);
  hud->AddingStatus(0, 5);
  hud->PopUp->Asking("Really?");
  frames(70);
  EXPECT_EQ(player->Status.STRExp, 0);
}

TEST_F(PlayerHudTest, SettingsReachTheSaveWhateverHidesThem) {
  Quorvel.GUIScale = 1;
  hud->OpenSetting();
  GUISetting& panel = *hud->InGameSetting;
  EXPECT_TRUE(Quorvel.HasFX && Quorvel.AutoPicking && !Quorvel.HasBlood);
  panel.EnableBlood();
  panel.ZoomCamera->Set(-20);
  panel.GUISize->Set(1.17f);
  panel.ChangeLanguage();
  EXPECT_EQ(SaveTool::GetInt("MC_LANGUAGE"), 1);
  frames(2);
  EXPECT_EQ(panel.TextZoomCamera->Text, "Camera Distance -5");
  EXPECT_FLOAT_EQ(hud->JoyStick->object().Scale().x, 1.2f);
  panel.object().Hide();
  EXPECT_EQ(SaveTool::GetInt("BLOOD"), 1);
  EXPECT_EQ(SaveTool::GetInt("LANGUAGE", -1), 0);
  EXPECT_EQ(SaveTool::GetFloat("SIZE_Z"), -20);
  EXPECT_FLOAT_EQ(SaveTool::GetFloat("GUI_Size"), 1.2f);
  EXPECT_FALSE(hud->IsDialogOpenned());
}

TEST_F(PlayerHudTest, ADoubleTapSetsUpTheStallAndLeavesItThere) {
  player->IsGround = true;
  for (const bool stands : {true, false}) {
    for (int i = 0; i < 2; ++i) hud->SetupShop(), frames(10);
    EXPECT_EQ(player->IsSelling, stands);
    frames(40);
  }
}
