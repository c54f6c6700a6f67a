#include "items/pickups/item_drop.h"

#include "characters/damage/arrows.h"
#include "characters/damage/damage_object.h"
#include "characters/damage/damage_package.h"
#include "items/item_test.h"
#include "world/yard_test.h"

class ItemDropTest : public ItemTest {
 protected:
  void SetUp() override {
    ItemTest::SetUp();
    write("templates/Pickup.json",
          R"({ "ItemDrop": { "RigidBody": ".", "Collidor": "." }, "Body": {}, "BoxCollider": {} })");
    TemplateStore::Get().Forget();
    Quorvel.itemManager->ItemPrefab = Templates::Load("Pickup");
  }
  Ref<ItemDrop> drop(const std::string& key, int32_t num) {
    return Quorvel.itemManager->DropItem(key, num, {5, 3}, true, false, 60, "");
  }
};

TEST_F(ItemDropTest, WhatIsTakenFliesToThePlayerOnce) {
  item("EGG");
  const Ref<ItemDrop> eggs = drop("EGG", 4);
  ASSERT_TRUE(eggs);
  eggs->Select(player->object());
  eggs->Select(player->object());
  EXPECT_EQ(bag->GetItemNumber("EGG"), 4);
  for (int i = 0; i < 60 && eggs; ++i) eggs->frame(), frames(1);
  EXPECT_FALSE(eggs);  // it has arrived
}

TEST_F(ItemDropTest, AFullBagAndADeadPlayerLeaveItLying) {
  item("STONE");
  const Ref<ItemDrop> stone = drop("STONE", 1);
  bag->SpaceLimited = 0;
  stone->Select(player->object());
  bag->SpaceLimited = 100;
  player->IsAlive = false;
  stone->Select(player->object());
  EXPECT_EQ(bag->GetItemNumber("STONE"), 0);
  EXPECT_FALSE(stone->picked);
  EXPECT_FALSE(drop("NOTHING", 1));
}

// A full chest throws out more of a kind than any bag holds.
TEST_F(ItemDropTest, OfAHeavyPileIsTakenWhatFits) {
  item("STONE")->SpaceUsed = 0.3f;
  const Ref<ItemDrop> pile = drop("STONE", 40);
  bag->SpaceLimited = 9;
  pile->Select(player->object());
  pile->Select(player->object());
  EXPECT_EQ(bag->GetItemNumber("STONE"), 30);
  EXPECT_EQ(pile->Number, 10);
  EXPECT_FALSE(pile->picked);
}

// Colour and level of an upgraded thing survive the ground.
TEST_F(ItemDropTest, UpgradesAreDroppedAndTakenUpAgain) {
  const Ref<ItemData> sword = item("SWORD", EquipType::PrimaryHandEquip);
  bag->AddItemByItemDataWithUpgraded(sword, 1, "", "00FF00$", 5, false);
  ASSERT_TRUE(bag->DropItem(stackOf("SWORD"), 1));
  EXPECT_FALSE(stackOf("SWORD"));
  const std::vector<Ref<ItemDrop>> lying = Find::All<ItemDrop>();
  ASSERT_EQ(lying.size(), 1u);
  lying[0]->Select(player->object());
  ASSERT_TRUE(stackOf("SWORD"));
  EXPECT_EQ(stackOf("SWORD")->Data, 5);
  EXPECT_EQ(stackOf("SWORD")->DataUpgrade, "00FF00$");
}

TEST_F(ItemDropTest, OnlyThePlayersOwnArrowsCanBePickedUp) {
  const Ref<CharacterSystem> friendly = thing<CharacterSystem>("Bear");
  friendly->Team = player->Team;
  const Ref<ItemData> arrows = item("ARROW");
  for (const Ref<CharacterSystem>& shooter : {friendly, Ref<CharacterSystem>(player)}) {
    const Ref<DamageObject> arrow = thing<DamageObject>("Arrow");
    arrow->ItemPick = arrows;
    arrow->Damage = std::make_shared<DamagePackage>(DamagePackage{.Attacker = shooter});
    arrow->AlreadyHitted = true;
    const Ref<PickingArrow> spent = arrow->object().Add<PickingArrow>();
    spent->Item = arrows;
    spent->Delay = 0;
    frames(2);
    EXPECT_EQ(bag->GetItemNumber("ARROW"), shooter == player ? 1 : 0);
  }
}

using HeapTest = YardTest;

TEST_F(HeapTest, AHeapSinksToTheGround) {
  give("WOOD", 600);
  bag().DropItem(bag().GetCollector("WOOD"), 600);
  frames(30 * 60);
  for (const Ref<ItemDrop>& piece : Find::All<ItemDrop>()) {
    const Vec3 place = piece->object().Position();
    EXPECT_LT(place.y - Facade::GetGroundTouch(place.xy()).y, 0.4f);
  }
}
