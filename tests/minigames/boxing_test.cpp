#include "core/store/save_tool.h"
#include "devtools/cheats/gifts.h"
#include "engine/base/texts.h"
#include "items/inventory/item_equip.h"
#include "outing_test.h"

using BoxingTest = OutingTest;

TEST_F(BoxingTest, TheRingTakesGearAndGivesItBackOnce) {
  const auto wears = [](const char* key) { return player().Inventory->IsEquiped(std::string(key)); };
  Gifts::Give({{"LONGSWORD", 1}, {"BOXERHEAD", 1}});
  for (const char* key : {"LONGSWORD", "BOXERHEAD"})
    if (!wears(key)) player().Inventory->EquipItem(player().Inventory->GetCollector(key), false);
  Quorvel.IsGod = true;
  travel("box", "BOX");
  EXPECT_FALSE(wears("LONGSWORD"));
  EXPECT_TRUE(wears("BOXERHEAD"));
  const auto wearsLent = [] { return player().BoxingHands[0]->object().IsShown(); };
  EXPECT_TRUE(wearsLent());
  Gifts::Give({{"GROVE5", 1}});
  player().Inventory->EquipItem(player().Inventory->GetCollector("GROVE5"), false);
  seconds(0.1f);
  EXPECT_FALSE(wearsLent());
  EXPECT_TRUE(Texts::Contains(SaveTool::GetString("ITEMS_BF_BOXING_ANN"), "LONGSWORD,"));
  Gifts::Give({{"STRAWHAT", 1}});
  Quorvel.playerManager->ItemBeforeBox.push_back("STRAWHAT");  // of another, who went to the menu in the ring
  travel("village", "BOX");
  EXPECT_TRUE(wears("LONGSWORD"));
  EXPECT_FALSE(wears("STRAWHAT"));

  player().Inventory->UnEquipAll();
  travel("box", "BOX");
  travel("village", "BOX");
  EXPECT_FALSE(wears("LONGSWORD"));
}

TEST_F(BoxingTest, OfTwoSwordsTheForgedOneComesBack) {
  Gifts::Give({{"LONGSWORD", 2}});
  const ItemStack forged = player().Inventory->Items.back();
  forged->Data = 5;
  player().Inventory->EquipItem(forged, false);
  ASSERT_EQ(player().Inventory->GetItemEquipByType(EquipType::PrimaryHandEquip)->Collector, forged);
  Quorvel.IsGod = true;
  travel("box", "BOX");
  travel("village", "BOX");
  EXPECT_EQ(player().Inventory->GetItemEquipByType(EquipType::PrimaryHandEquip)->Collector->Data, 5);
}
