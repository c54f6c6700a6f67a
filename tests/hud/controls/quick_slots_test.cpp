#include "core/store/save_tool.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/controls/keep_old_shotcut.h"
#include "hud/hud_test.h"
#include "items/screens/gui_item.h"

class QuickSlotsTest : public PlayerHudTest {
 protected:
  void SetUp() override {
    PlayerHudTest::SetUp();
    manager(Quorvel.itemManager);
    player->UID = "A";
    player->Inventory->SetEnabled(true);
    bar = hud->shortcuts;
    bar->OldShortcuts->ApplyOnLoadGame();
  }
  void get(const char* key) { player->Inventory->AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey(key), 1); }
  void add(const char* key) {
    const Ref<GUIItem> inBag = thing<GUIItem>();
    inBag->SetupItem(player->Inventory->GetCollector(key));
    bar->AddShortCut(inBag);
  }
  std::string shown() {
    frames(3);
    std::string keys;
    for (const Ref<GUIItem>& slot : bar->Shortcuts) keys += (slot->Item ? slot->Item->ItemKey : "") + ",";
    return keys;
  }

  Ref<GUIShortcutManager> bar;
};

TEST_F(QuickSlotsTest, WhatRanOutComesBackToItsSlotAndWhatWasTakenOutStaysAway) {
  for (const char* key : {"MILK", "EGG", "MILK"}) get(key), add(key);
  EXPECT_EQ(shown(), "MILK,EGG,,,,");
  player->Inventory->RemoveItemByItemKey("MILK", 2);
  EXPECT_EQ(shown(), ",EGG,,,,");
  EXPECT_TRUE(bar->OldShortcuts->Usedtos[0]->object().IsShown());
  get("MILK");
  EXPECT_EQ(shown(), "MILK,EGG,,,,");
  bar->EmptySlot(1);
  EXPECT_EQ(shown(), "MILK,,,,,");
}

TEST_F(QuickSlotsTest, TheMemoryIsReadAsItWasSavedOrAsFarAsItGoes) {
  get("MILK");
  get("RING");
  const struct {
    const char *stored, *shown, *savedAgain;
  } rows[] = {{"MILK,,RING,,,", "MILK,,RING,,,", "MILK,,RING,,,"},
              {"", ",,,,,", ",,,,,"},
              {"NOTHING,EGG", ",,,,,", "NOTHING,EGG,,,,"},
              {",,,,RING,MILK,MILK,", ",,,,RING,", ",,,,RING,"}};
  for (const auto& row : rows) {
    for (int i = 0; i < 5; ++i) bar->EmptySlot(i);
    SaveTool::SetString("A_OLDSHORTCUTS", row.stored);
    bar->OldShortcuts->ApplyOnLoadGame();
    EXPECT_EQ(shown(), row.shown);
    bar->OldShortcuts->ApplyOnSaveGame();
    EXPECT_EQ(SaveTool::GetString("A_OLDSHORTCUTS"), row.savedAgain);
  }
}
