#include "items/definitions/item_data.h"

#include <set>

#include "engine/base/root.h"
#include "engine/base/texts.h"
#include "game_test.h"

// The game's own items: rules that everything else leans on.
class ItemDataTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    DataFiles::SetFolder(ProjectRoot() + "/data");
    items = Templates::All<ItemData>("Items");
  }
  std::vector<Ref<ItemData>> items;
};

TEST_F(ItemDataTest, KeysCanBeSavedAndAreUnique) {
  std::set<std::string> keys;
  ASSERT_FALSE(items.empty());
  for (const Ref<ItemData>& item : items) {
    const std::string& key = item->ItemKey;
    EXPECT_TRUE(keys.insert(key).second) << key << " stands twice";
    EXPECT_EQ(key.find_first_of(" ,|#*^&!@+$<"), std::string::npos) << key;
    EXPECT_NE(Texts::Lower(key), key) << key << " reads as a key of old saves";
    EXPECT_FALSE(item->Name.empty() || item->NameENG.empty() || item->Description.empty() ||
                 item->DescriptionENG.empty())
        << key;
    EXPECT_TRUE(item->Icon) << key;
  }
}

TEST_F(ItemDataTest, WhatDiffersPieceByPieceDoesNotShareAStack) {
  for (const Ref<ItemData>& item : items) {
    const std::string& key = item->ItemKey;
    const bool differs = item->CanUpgrade || item->DurablitiyMax > 0 || item->DataMax > 0;
    EXPECT_FALSE(differs && item->Stack) << key;
    EXPECT_FALSE(item->CanUpgrade && item->DataMax > 0) << key << ": level and meter are one number";
    EXPECT_FALSE(item->WeightCarryEffect && item->DataMax <= 0) << key;
  }
}

TEST_F(ItemDataTest, KindsNameItemsThatExist) {
  const Kinds& kinds = Kinds::Get();
  for (const auto* kind : {&kinds.Fish, &kinds.Shields, &kinds.Knives, &kinds.Swords, &kinds.FromAnimals,
                           &kinds.FromTrees, &kinds.AskedBeforeSale, &kinds.AskedBeforeForging, &kinds.RaftMaterials}) {
    EXPECT_FALSE(kind->empty());
    for (const std::string& key : *kind) EXPECT_TRUE(Templates::Exists("Items/" + key)) << key;
  }
}

TEST_F(ItemDataTest, GiftBoxesHoldWhatExists) {
  const std::unique_ptr<Data> prizes = DataFiles::Load("gift_prizes.json");
  ASSERT_TRUE(prizes);
  for (const Data& prize : prizes->items)
    for (const char* field : {"ItemKey", "WithKey"}) {
      const Data* key = prize.Find(field);
      if (!key || key->text == "MONEY" || key->text == "JACKPOT") continue;
      EXPECT_TRUE(Templates::Exists("Items/" + key->text)) << key->text;
    }
}
