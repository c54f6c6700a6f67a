#include "items/item_test.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"

class ItemScreensTest : public ItemTest {
 protected:
  void SetUp() override {
    ItemTest::SetUp();
    write(
        "templates/Slot.json",
        R"({ "UiRect": { "Size": [96, 96] }, "GUIItem": { "Num": ".", "ButtonOptions": ["B", "B", "B", "B", "B", "B", "B"] },
      "Label": {}, "children": [{ "name": "B" }] })");
    write("templates/Blank.json", R"({ "UiRect": { "Size": [96, 96] } })");
    TemplateStore::Get().Forget();
    screen_ = Object::Make("Screen");
    screen_->Add<Canvas>();
    const Ref<Object> window = Object::Make("List", screen_);
    window->Hide();
    list = window->Add<GUIItemsLoader>();
    list->Canvas = Object::Make("Rows", window)->Add<UiRect>();
    list->Item = Templates::Load<UiRect>("Slot");
    list->ItemBlank = Templates::Load<UiRect>("Blank");
    list->Inventory = bag;
  }

  std::string listed() const {
    std::string keys;
    for (const Ref<Object>& row : list->Canvas->object().Children())
      if (Ref<GUIItem> slot = row->Get<GUIItem>(); slot && !row->IsDoomed() && slot->Item)
        keys += slot->Item->ItemKey + (slot->Available ? " " : "! ");
    return keys;
  }
  int blanks() const {
    int count = 0;
    for (const Ref<Object>& row : list->Canvas->object().Children())
      if (!row->Get<GUIItem>() && row->IsShown()) ++count;
    return count;
  }

  Ref<Object> screen_;
  Ref<GUIItemsLoader> list;
};

TEST_F(ItemScreensTest, TabsListWhatBelongsToThem) {
  for (const auto& [key, type] : std::vector<std::pair<const char*, EquipType>>{{"WOOD", EquipType::Loot},
                                                                                {"RICE", EquipType::Eatable},
                                                                                {"HAT", EquipType::HeadEquip},
                                                                                {"HOE", EquipType::PrimaryHandEquip},
                                                                                {"COW", EquipType::NPC},
                                                                                {"JUMP", EquipType::Skill}})
    bag->AddItemByItemData(item(key, type), 2);
  const Ref<ItemData> rice = Quorvel.itemManager->GetItemDataByItemKey("RICE");
  list->BannedItems = {rice};
  list->object().Show();
  EXPECT_EQ(listed(), "WOOD RICE! HAT HAT HOE HOE COW COW ");
  EXPECT_EQ(blanks(), 0);
  list->SortFood(false);
  EXPECT_EQ(listed(), "");
  EXPECT_EQ(blanks(), 8);
  list->SortWear(false);
  EXPECT_EQ(listed(), "HAT HAT HOE HOE ");

  bag->RemoveItemByItemKey("HOE", 1);  // the list follows by itself
  frames(1);
  EXPECT_EQ(listed(), "HAT HAT HOE ");
}

TEST_F(ItemScreensTest, NobodyIsGivenTheWeddingRing) {
  for (const char* key : {"RING", "ROSE"}) bag->AddItemByItemData(item(key, EquipType::Gift), 1);
  list->Type = DetailType::GiveToNPC;
  list->object().Show();
  EXPECT_EQ(listed(), "RING! ROSE ");
}

TEST_F(ItemScreensTest, FollowersAreLentWhatIsThrownButNoRifles) {
  for (const auto& [key, rounds] : {std::pair{"AMMO", ""}, {"RIFLE", "AMMO"}, {"CRACKER", "CRACKER"}, {"SPEAR", ""}}) {
    const Ref<ItemData> weapon = item(key, EquipType::PrimaryHandEquip);
    weapon->Mod.UseType = std::string_view(key) == "AMMO" ? DoActionType::MeleeAttack : DoActionType::Throw;
    weapon->Mod.Consume = Quorvel.itemManager->GetItemDataByItemKey(rounds);
    bag->AddItemByItemData(weapon, 1);
  }
  list->Type = DetailType::GiveWeapon;
  list->object().Show();
  EXPECT_EQ(listed(), "CRACKER SPEAR ");
}

TEST_F(ItemScreensTest, ASlotTellsHowManyAndOffersWhatFits) {
  bag->AddItemByItemData(item("RICE", EquipType::Eatable), 2);
  list->object().Show();
  const Ref<GUIItem> slot = list->Canvas->object().Child(0)->Get<GUIItem>();
  EXPECT_EQ(slot->Num->Text, "2");
  bag->RemoveItem(stackOf("RICE"), 1);
  frames(1);
  EXPECT_EQ(slot->Num->Text, "");  // one needs no number
  slot->Use();
  frames(2);
  EXPECT_EQ(bag->GetItemNumber("RICE"), 0);
  EXPECT_EQ(listed(), "");
}

// With a hammer in the bag the raft's wood is no loot.
TEST_F(ItemScreensTest, LootIsWhatNobodyNeeds) {
  bag->AddItemByItemData(item("WOOD"), 5);
  bag->AddItemByItemData(item("SHELL"), 2);
  bag->AddItemByItemData(item("SHIRT", EquipType::BodyEquip), 1);
  EXPECT_EQ(list->getJunkCount(), 7);
  bag->AddItemByItemData(item("HAMMER", EquipType::PrimaryHandEquip), 1);
  EXPECT_EQ(list->getJunkCount(), 2);
}

TEST_F(ItemScreensTest, ALongListShowsOnlyWhatIsScrolledTo) {
  for (int i = 0; i < 100; ++i) bag->AddItemByItemData(item(Str("THING", i)), 1);
  list->object().Add<UiRect>()->Size = {100, 3 * list->Item->Size.y};
  list->CanvasLoader = list->object().Add<ScrollView>();
  list->CanvasLoader->Content = list->Canvas;
  list->object().Show();
  frames(3);
  EXPECT_LT(list->Canvas->object().Children().size(), 10u);
  EXPECT_TRUE(list->SlotOf("THING0")->object().IsShown());

  list->CanvasLoader->SetPosition({0, 0});
  frames(10);
  bag->RemoveItemByItemKey("THING50", 1);  // the list stays where it is
  frames(1);
  EXPECT_FALSE(list->SlotOf("THING0")->object().IsShown());
  EXPECT_TRUE(list->SlotOf("THING99")->object().IsShown());
  EXPECT_EQ(list->SlotOf("THING99")->object().SiblingIndex(), 98);
}
