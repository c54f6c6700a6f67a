#include "hud/player_hud.h"

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/game_data.h"
#include "core/travel/player_manager.h"
#include "engine/base/root.h"
#include "game_test.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/widgets/value_bar.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "items/screens/gui_items_loader.h"
#include "persistence/store/save_tool.h"
#include "world/interaction/interactive_trigger.h"

// The game's own screen, with a player who stands still.
class PlayerHudTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    DataFiles::SetFolder(ProjectRoot() + "/data");
    manager(Quorvel.playerManager)->SetEnabled(false);
    player = thing<PlayerCharacter>("Player");
    player->SetEnabled(false);
    player->Inventory = player->object().Add<CharacterInventory>();
    player->Inventory->SetEnabled(false);
    player->HealthPoint = player->HealthPointMax = 100;
    Quorvel.playerManager->Player = player;
    hud = Object::Copy(Templates::Load("HUD/HUD"))->Get<PlayerHUD>();
    frames(2);
    hud->CloseAll();
  }
  Ref<InteractiveTrigger> usable(float x, float distance = 3) {
    const Ref<InteractiveTrigger> trigger = thing<InteractiveTrigger>("Chest");
    trigger->object().SetPosition(Vec3(x, 0));
    trigger->Distance = distance;
    trigger->IsReady = true;
    trigger->HeaderText = "Chest";
    return trigger;
  }

  Ref<PlayerHUD> hud;
  Ref<PlayerCharacter> player;
};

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
