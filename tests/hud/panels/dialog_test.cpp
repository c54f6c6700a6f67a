#include "hud/panels/gui_pop_up.h"
#include "items/item_test.h"
#include "items/screens/gui_item.h"

// Questions, and the question how many.
class DialogTest : public ItemTest {
 protected:
  void SetUp() override {
    ItemTest::SetUp();
    dialog = thing<GUIPopUp>("Dialog");
    dialog->NumberText = Object::Make("Number", dialog->object())->Add<TextField>();
    dialog->NumberText->Display = Object::Make("Text", dialog->object())->Add<Label>();
    dialog->Price = Object::Make("Price", dialog->object())->Add<Label>();
    dialog->object().Hide();
    slot = thing<GUIItem>("Slot");
  }
  // A slot with a stack of these, in the bag or in a shop.
  void offer(DetailType type, const std::string& key, int32_t count, Ref<CharacterInventory> owner) {
    owner->AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey(key), count);
    slot->Type = type;
    slot->Collector = owner->GetCollector(key);
    slot->Item = slot->Collector->Item;
  }
  int32_t shown() const { return Numbers::IntOr0(dialog->NumberText->Text); }

  Ref<GUIPopUp> dialog;
  Ref<GUIItem> slot;
};

TEST_F(DialogTest, OneAnswerRunsAndThenItCloses) {
  std::string told;
  auto say = [&](const char* what) { return [&told, what] { told += what; }; };
  struct {
    void (GUIPopUp::*press)();
    const char* hears;
  } rows[] = {
      {&GUIPopUp::Yes, "yes"}, {&GUIPopUp::No, "no"}, {&GUIPopUp::JustClose, "no"}, {&GUIPopUp::CloseAsking, ""}};
  for (const auto& row : rows) {
    told.clear();
    dialog->Asking("Really?", say("yes"), say("no"));
    EXPECT_TRUE(dialog->object().IsShown());
    ((*dialog).*row.press)();
    EXPECT_EQ(told, row.hears);
    EXPECT_FALSE(dialog->object().IsShown());
  }
  dialog->Yes();  // closing without an answer has kept the last question's
  dialog->Yes();
  EXPECT_EQ(told, "yes");
}

TEST_F(DialogTest, AnAnswerMayAskAgain) {
  int asked = 0;
  dialog->Asking("One?", [&] {
    ++asked;
    dialog->Asking("Two?", [&] { asked += 10; });
  });
  dialog->Yes();
  EXPECT_FALSE(dialog->object().IsShown());  // closed with the first
  dialog->Yes();
  EXPECT_EQ(asked, 1);
  dialog->Asking("", [&] { asked = 100; });  // only changes what happens
  EXPECT_FALSE(dialog->object().IsShown());
}

TEST_F(DialogTest, NobodyTradesMoreThanThereIsOrCanBePaid) {
  item("MILK")->SpaceUsed = 1;
  item("FEATHER")->SpaceUsed = 0;
  item("BUFFALO", EquipType::NPC)->Stack = true;
  item("BIKE", EquipType::Bike)->Stack = true;
  struct {
    const char* key;
    DetailType type;
    int32_t held, typed, expected;
  } rows[] = {
      {"MILK", DetailType::OnInventory, 12, 30, 12},  // what lies there
      {"MILK", DetailType::Selling, 12, 20000, 12},  {"MILK", DetailType::Selling, 12, -3, 1},
      {"MILK", DetailType::Buying, 99, 50, 3},     // money for three
      {"FEATHER", DetailType::Buying, 99, 50, 3},  // weighs nothing, costs something
      {"BUFFALO", DetailType::Selling, 20, 20, 7},   {"BIKE", DetailType::Selling, 20, 20, 1},
  };
  for (const auto& row : rows) {
    bag->Clear();
    const Ref<CharacterInventory> owner = row.type == DetailType::Buying ? shop() : bag;
    offer(row.type, row.key, row.held, owner);
    bag->Money = slot->Collector->GetBuyPrice() * 3 + 1;
    int32_t chosen = -1;
    dialog->AskingTrade("Trade", {}, slot, false, [&](int32_t n) { chosen = n; });
    EXPECT_EQ(shown(), 1);
    dialog->NumberText->Set(Str(row.typed));
    dialog->YesNumber();
    EXPECT_EQ(chosen, row.expected) << row.key << ' ' << NameOf(row.type) << ' ' << row.typed;
  }
}

TEST_F(DialogTest, AFullBagTakesNothing) {
  item("MILK")->SpaceUsed = 5;
  offer(DetailType::Buying, "MILK", 10, shop());
  bag->Money = 100000;
  bag->SpaceLimited = 20;
  dialog->AskingTrade("Buy", {}, slot, false, {});
  dialog->AddNumber(10);
  EXPECT_EQ(shown(), 4);
  bag->AddItemByItemData(slot->Item, 5);  // as from a reward, which needs no room
  int32_t chosen = -1;
  dialog->AskingTrade("Buy", {}, slot, false, [&](int32_t n) { chosen = n; });
  EXPECT_EQ(shown(), 0);
  EXPECT_EQ(dialog->NumberText->Display->Tint, Colors::Red);
  dialog->YesNumber();
  EXPECT_EQ(chosen, 0);
}

TEST_F(DialogTest, AChestStartsWithWhatFits) {
  item("MILK")->SpaceUsed = 5;
  offer(DetailType::Transfer, "MILK", 10, bag);
  const Ref<CharacterInventory> chest = shop();
  chest->SpaceLimited = 17;
  bag->InventoryPeer = chest->object();
  dialog->AskingTrade("Drop ", bag, slot, true, {});
  EXPECT_EQ(shown(), 3);
}
