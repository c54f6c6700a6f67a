#include "engine/small_server.h"
#include "items/item_test.h"

using ItemTableTest = ItemTest;

TEST_F(ItemTableTest, TextsAndValuesCanBeTriedFromTheWeb) {
  const Ref<ItemData> soup = item("SOUP", EquipType::Eatable);
  soup->Mod.SpacePlus = 3;
  SmallServer server([](const SmallServer::Request&) {
    return SmallServer::Reply{
        .body = "0*แกง^Curry*ร้อน^It<c>s hot*55*SOUP*1|2|BodyEquip|3|4.5|6|0.1|7|8|9|10*1*0&short*record&"};
  });
  const Ref<ItemManager> items = Quorvel.itemManager;
  items->Run(items->RequestItem(server.Address("/table")));
  for (int i = 0; i < 300 && soup->Price != 55; ++i) {
    frames(1);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  EXPECT_EQ(soup->NameENG, "Curry");
  EXPECT_EQ(soup->DescriptionENG, "It's hot");
  EXPECT_EQ(soup->Type, EquipType::BodyEquip);
  EXPECT_EQ(soup->Mod.Energy, 4.5f);
  EXPECT_EQ(soup->Mod.LevelRequired, 10);
  EXPECT_EQ(soup->Mod.SpacePlus, 3);  // eleven values leave the rest alone
  EXPECT_TRUE(soup->IsMeat);
  EXPECT_EQ(items->UploadItem(0, 9),
            "SOUP*แกง^Curry*55*ร้อน^It's hot*SOUP*1|2|BodyEquip|3|4.5|6|0.1|7|8|9|10|0|0|0|1|3&");
}
