#include "items/item_test.h"

using InventorySaveTest = ItemTest;

TEST_F(InventorySaveTest, ABagComesBackAsItWas) {
  const Ref<ItemData> wood = item("WOOD"), axe = item("AXE", EquipType::PrimaryHandEquip),
                      bread = item("BREAD", EquipType::Eatable);
  axe->DurablitiyMax = 50;
  bag->AddItemByItemData(bread, 2);
  bag->AddItemByItemData(wood, 5);
  bag->AddItemByItemDataWithUpgraded(axe, 1, "", "FF8800$", 3, true);
  stackOf("AXE")->Durability = 12.5f;
  stackOf("AXE")->Ammo = 7;
  bag->EquipItem(stackOf("AXE"), false);
  bag->Items.insert(bag->Items.begin(), std::make_shared<ItemCollector>());  // a used-up stack isn't written
  const std::string items = bag->GetDataText(), worn = bag->GetEquipDataText();
  EXPECT_EQ(worn, "2,-1,-1,-1,");

  Quorvel.timer->GameTime = 900;
  bag->Clear();
  bag->ApplyDataText(items);
  bag->LoadEnquip(worn);
  EXPECT_EQ(bag->GetItemNumber("BREAD"), 2);  // not eaten
  EXPECT_EQ(bag->GetItemNumber("WOOD"), 5);
  EXPECT_TRUE(bag->IsEquiped("AXE"));
  const ItemStack loaded = stackOf("AXE");
  EXPECT_EQ(loaded->Durability, 12.5f);
  EXPECT_EQ(loaded->Data, 3);
  EXPECT_EQ(loaded->Ammo, 7);
  EXPECT_EQ(loaded->DataUpgrade, "FF8800$");
  EXPECT_EQ(loaded->CreatedTime, 100);
  EXPECT_EQ(bag->GetDataText(), items);
}

TEST_F(InventorySaveTest, RecordsThatDoNotReadDoNotMoveWhatIsWorn) {
  item("HAT", EquipType::HeadEquip);
  item("MILK", EquipType::Eatable);
  bag->ApplyDataText("GONE,1,0,0,0,0,1#1#1#0,|HAT,1|MILK,2,0,0,1,0,FF0000$|MILK,x,0,0,0,0,,|HAT,1,0,0,1,0,1#1#1#0,|");
  bag->LoadEnquip("-1,-1,-1,4,");
  EXPECT_TRUE(bag->IsEquiped("HAT"));
  EXPECT_EQ(bag->Items.size(), 2u);
  EXPECT_EQ(stackOf("MILK")->DataUpgrade, "FF0000$");  // seven fields: as older saves had them
  bag->LoadEnquip("2,");
  EXPECT_EQ(bag->GetItemNumber("MILK"), 2);  // food is never eaten by a load
}

TEST_F(InventorySaveTest, AdditionDataKeepsTheAgeOfAThing) {
  const Ref<ItemData> fish = item("FISH", EquipType::Eatable);
  struct {
    const char* text;
    int64_t created, collected;
    float durability, data;
  } const cases[] = {{"100#200#0.5#3", 100, 200, 0.5f, 3},
                     {"100#200", 300, 300, 1, 0},
                     {"old#200#new", 300, 200, 0, 0},
                     {"1#2#3", 1, 2, 3, 0}};
  Quorvel.timer->GameTime = 300;
  for (const auto& c : cases) {
    const ItemCollector stack(fish, c.text, 0, 0, false);
    EXPECT_EQ(stack.CreatedTime, c.created) << c.text;
    EXPECT_EQ(stack.CollectedTime, c.collected) << c.text;
    EXPECT_EQ(stack.Durability, c.durability) << c.text;
    EXPECT_EQ(stack.Data, c.data) << c.text;
  }
  ItemCollector cooled(fish, "100#100#1#0", 0, 0, false);
  cooled.FreezeMult = 0.5f;  // half of its time in the ice box does not count
  EXPECT_EQ(cooled.AdditionDataTransfer(), "200#100#1#0");
}
