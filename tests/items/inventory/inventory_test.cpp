#include "items/inventory/item_in_need.h"
#include "items/inventory/trajectory.h"
#include "items/item_test.h"

using InventoryTest = ItemTest;

TEST_F(InventoryTest, StackableThingsShareOneStackAndOthersLieOneByOne) {
  bag->AddItemByItemData(item("WOOD"), 5);
  bag->AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey("WO OD"), 2);
  bag->AddItemByItemData(item("SWORD", EquipType::PrimaryHandEquip), 3);
  EXPECT_EQ(bag->Items.size(), 4u);
  EXPECT_EQ(bag->GetItemNumber("WOOD"), 7);
  EXPECT_EQ(bag->GetItemNumber("SWORD"), 3);
  EXPECT_FALSE(bag->CheckItemNumber("SWORD", 2));  // no single stack holds two
}

TEST_F(InventoryTest, WhateverTakesAThingAwayAlsoTakesItOff) {
  const Ref<ItemData> hat = item("HAT", EquipType::HeadEquip);
  const std::vector<std::function<void()>> ways = {[&] { bag->RemoveItem(stackOf("HAT"), 1); },
                                                   [&] { bag->RemoveItemByItemData(hat, 1); },
                                                   [&] { bag->RemoveItemData(hat, 1); },
                                                   [&] { bag->RemoveItemByItemKey("HAT", 9); },
                                                   [&] { bag->Clear(); },
                                                   [&] { bag->PopOutAllItem(); },
                                                   [&] { bag->BannedItems = {hat}, bag->ClearBannedItems(); }};
  for (size_t i = 0; i < ways.size(); ++i) {
    bag->AddItemByItemData(hat, 1);
    bag->EquipItem(stackOf("HAT"), false);
    ASSERT_TRUE(bag->IsEquiped("HAT")) << i;
    ways[i]();
    EXPECT_FALSE(bag->IsEquiped("HAT")) << i;
    EXPECT_TRUE(bag->Items.empty()) << i;
  }
}

// A count chosen in a dialog can be larger than what is left when it is confirmed.
TEST_F(InventoryTest, NothingIsMadeFromNothingWhenTheStackHasShrunk) {
  const Ref<CharacterInventory> chest = shop();
  bag->InventoryPeer = chest->object();
  bag->AddItemByItemData(item("EGG"), 3);
  const ItemStack eggs = stackOf("EGG");

  EXPECT_TRUE(bag->TransferItem(eggs, 5));
  EXPECT_EQ(chest->GetItemNumber("EGG"), 3);
  EXPECT_FALSE(bag->TransferItem(eggs, 1));  // used up: nothing is left to give

  bag->AddItemByItemData(item("MILK", EquipType::Loot, 10), 2);
  EXPECT_TRUE(bag->Sell(stackOf("MILK"), 50));
  EXPECT_EQ(bag->Money, 10);
}

TEST_F(InventoryTest, WhatNobodyTakesStaysInTheBag) {
  bag->InventoryPeer = Object::Make("Wall");
  bag->AddItemByItemData(item("ROPE"), 4);
  EXPECT_FALSE(bag->MoveItem(stackOf("ROPE"), 4));
  EXPECT_EQ(bag->GetItemNumber("ROPE"), 4);
}

TEST_F(InventoryTest, BuyingChecksMoneyAndRoomBeforeAnythingIsPaid) {
  const Ref<CharacterInventory> store = shop(1.5f);
  store->LimitedSell = 3;
  const Ref<ItemData> pot = item("POT", EquipType::Loot, 100);
  bag->SkilledValue.SkilledDiscountPercent = 0.1f;
  bag->Money = 134;
  EXPECT_FALSE(store->Buy(pot, 1));
  bag->Money = 135;
  EXPECT_TRUE(store->Buy(pot, 1));
  EXPECT_EQ(bag->Money, 0);

  bag->Money = 1000;
  EXPECT_TRUE(store->Buy(pot, 5));  // the shop sells three at most
  EXPECT_EQ(bag->Money, 1000 - 3 * 135);
  bag->SpaceLimited = 4;
  EXPECT_FALSE(store->Buy(pot, 1));
  EXPECT_EQ(bag->Money, 1000 - 3 * 135);

  const Ref<ItemData> ghost = item("GHOST", EquipType::NPC, 10);  // its creature is missing
  EXPECT_FALSE(store->Buy(ghost, 1));
  EXPECT_EQ(bag->Money, 1000 - 3 * 135);
}

TEST_F(InventoryTest, PricesOfSellingByGoodsAndSkills) {
  const Ref<CharacterInventory> store = shop(1, 0.5f);
  bag->InventoryPeer = store->object();
  struct {
    const char* key;
    bool festival;
    float best, fish, farm;
    int32_t pays;
  } const cases[] = {{"ROCK", false, 0, 0.5f, 0.5f, 50},  // neither fish nor farm product
                     {"FISH", false, 0.1f, 0.2f, 0, 77},  // (50 + 20) and a tenth of both
                     {"MILK", false, 0, 0, 0.5f, 75},
                     {"JAYRICE", true, 0, 0, 0, 100}};
  for (const auto& c : cases) {
    const Ref<ItemData> goods = item(c.key, EquipType::Loot, 100);
    goods->IsJay = c.festival;
    Quorvel.IsJayFestivaling = true;
    bag->SkilledValue = {};
    bag->SkilledValue.SkilledBestSellPercent = c.best;
    bag->SkilledValue.SkillSellFishPercent = c.fish;
    bag->SkilledValue.SkilledSellFarmPercent = c.farm;
    bag->AddItemByItemData(goods, 1);
    stackOf(c.key)->GetSellPrice(false);  // asked in between, it leaves the partner alone
    EXPECT_EQ(stackOf(c.key)->GetSellPrice(true), c.pays) << c.key;
    bag->Money = 0;
    bag->Sell(stackOf(c.key), 1);
    EXPECT_EQ(bag->Money, c.pays) << c.key;
  }
}

TEST_F(InventoryTest, AGunGivesItsRoundsBackBeforeItLoadsNewOnes) {
  const Ref<ItemData> gun = item("GUN", EquipType::PrimaryHandEquip), rounds = item("BULLET");
  gun->Mod.UseType = DoActionType::Throw;
  gun->Mod.Consume = rounds;
  gun->AmmoMax = 10;
  bag->AddItemByItemData(gun, 1);
  bag->AddItemByItemData(rounds, 20);
  bag->EquipItem(stackOf("GUN"), false);
  stackOf("GUN")->Ammo = 3;
  bag->Reloaded();
  EXPECT_EQ(stackOf("GUN")->Ammo, 10);
  EXPECT_EQ(bag->GetItemNumber("BULLET"), 13);
  EXPECT_FALSE(bag->UseAmmo(11));
  EXPECT_TRUE(bag->UseAmmo(10));
}

TEST_F(InventoryTest, ASecondBoltAtOnceIsPaidForToo) {
  const Ref<ItemData> crossbow = item("CROSSBOW", EquipType::PrimaryHandEquip), bolt = item("ARROW2");
  crossbow->Mod.UseType = DoActionType::Throw;
  crossbow->Mod.Consume = bolt;
  bag->AddItemByItemData(crossbow, 1);
  bag->AddItemByItemData(bolt, 2);
  bag->EquipItem(stackOf("CROSSBOW"), false);
  bag->Reloaded();
  for (const bool flies : {true, true, false}) EXPECT_EQ(Trajectory::CanUseEquip(bag.get()), flies);
  EXPECT_EQ(bag->GetItemNumber("ARROW2"), 0);
}

TEST_F(InventoryTest, HoweverAGunIsLostItsRoundsStay) {
  const Ref<ItemData> gun = item("GUN", EquipType::PrimaryHandEquip), rounds = item("BULLET");
  gun->Mod.Consume = rounds;
  const Ref<CharacterInventory> other = shop();
  bag->InventoryPeer = other->object();
  const std::vector<std::function<void(const ItemStack&)>> ways = {
      [&](const ItemStack& stack) { bag->Sell(stack, 1); }, [&](const ItemStack& stack) { bag->DropItem(stack, 1); },
      [&](const ItemStack& stack) { bag->RemoveItem(stack, 1); },
      [&](const ItemStack&) { bag->RemoveItemByItemKey("GUN", 1); }};
  for (size_t i = 0; i < ways.size(); ++i) {
    bag->AddItemByItemData(gun, 1);
    stackOf("GUN")->Ammo = 8;
    ways[i](stackOf("GUN"));
    EXPECT_EQ(bag->GetItemNumber("GUN"), 0) << i;
    EXPECT_EQ(bag->GetItemNumber("BULLET"), 8 * static_cast<int>(i + 1)) << i;
  }

  bag->AddItemByItemData(gun, 1);  // into a chest it goes as it is
  stackOf("GUN")->Ammo = 8;
  bag->TransferItem(stackOf("GUN"), 1);
  EXPECT_EQ(std::pair(other->GetCollector("GUN")->Ammo, bag->GetItemNumber("BULLET")), std::pair(8.0f, 32));
}

TEST_F(InventoryTest, WhatIsThrownItselfStaysInItsStackUntilItFlies) {
  const Ref<ItemData> cracker = item("SHOCK", EquipType::PrimaryHandEquip);
  cracker->Mod.UseType = DoActionType::Throw;
  cracker->Mod.Consume = cracker;
  cracker->Stack = true;
  bag->AddItemByItemData(cracker, 4);
  bag->EquipItem(stackOf("SHOCK"), false);
  bag->Reloaded();
  EXPECT_EQ(bag->GetItemNumber("SHOCK"), 4);
  bag->DropItem(stackOf("SHOCK"), 2);
  EXPECT_EQ(bag->GetItemNumber("SHOCK"), 2);
  for (const bool flies : {true, true, false}) EXPECT_EQ(bag->UseAmmo(1), flies);
  EXPECT_TRUE(bag->Items.empty());

  bag->ApplyDataText("SHOCK,1,0,0,1,1,,|");  // from a save in which one was loaded with another
  EXPECT_EQ(bag->GetItemNumber("SHOCK"), 2);
}

TEST_F(InventoryTest, ThePlainPieceGoesBeforeTheForgedAndTheWorn) {
  const Ref<ItemData> sword = item("SWORD", EquipType::PrimaryHandEquip);
  sword->CanUpgrade = true;
  const std::vector<std::function<void()>> ways = {[&] { bag->RemoveItemByItemData(sword, 1); },
                                                   [&] { bag->RemoveItemData(sword, 1); },
                                                   [&] { bag->RemoveItemByItemKey("SWORD", 1); },
                                                   [&] {
                                                     ItemInNeedChoosed chosen;
                                                     bag->GetItemSlot(sword, 1, chosen);
                                                     bag->RemoveItem(chosen.Collector[0], 1);
                                                   }};
  for (const auto& giveAway : ways) {
    bag->Clear();
    for (const float level : {0.0f, 5.0f, 2.0f, 0.0f}) {
      bag->AddItemByItemData(sword, 1);
      bag->Items.back()->Data = level;
    }
    bag->EquipItem(bag->Items[0], false);
    std::vector<float> left;
    for (int i = 0; i < 3; ++i) {
      giveAway();
      left.push_back(0);
      for (const ItemStack& stack : bag->Items) left.back() += stack->Data;
    }
    EXPECT_EQ(left, (std::vector<float>{7, 5, 0}));
    EXPECT_TRUE(bag->IsEquiped("SWORD"));
  }
}

TEST_F(InventoryTest, WhatIsWornAddsUp) {
  const Ref<ItemData> shield = item("SHIELD", EquipType::SecondaryHandEquip);
  shield->Mod.Defend = 10;
  shield->DurablitiyMax = 100;
  const Ref<ItemData> can = item("CAN", EquipType::PrimaryHandEquip);
  can->WeightCarryEffect = true;
  can->DataMax = 100;
  can->Mod.SpacePlus = 20;
  for (const char* key : {"SHIELD", "CAN"}) {
    bag->AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey(key), 1);
    bag->EquipItem(stackOf(key), false);
  }
  struct {
    float durability, defends, water, carry;
  } const cases[] = {{25, 3, 60, 0.98f}, {60, 10, 100, 0.7f}, {100, 10, 0, 1.4f}};
  for (const auto& c : cases) {
    stackOf("SHIELD")->Durability = c.durability;
    stackOf("CAN")->Data = c.water;
    bag->UpdateEquip();
    EXPECT_EQ(bag->DefendAll, c.defends);
    EXPECT_NEAR(player->CarryMoveSpeedMult, c.carry, 0.001f);
  }
  EXPECT_EQ(bag->SpaceLimited, 120);
  EXPECT_FALSE(stackOf("CAN")->IsVisible);  // lists show what is loose
  EXPECT_EQ(bag->MoveSpeedMultFromItem, 2);
}

// Clothes that heal must not save up their gift while there is nothing to heal.
TEST_F(InventoryTest, RegenerationDoesNotPileUp) {
  const Ref<ItemData> shirt = item("SHIRT", EquipType::BodyEquip);
  shirt->Mod.HealthPointRegen = 2;
  bag->AddItemByItemData(shirt, 1);
  bag->EquipItem(stackOf("SHIRT"), false);
  player->HealthPoint = player->HealthPointMax = 100;
  for (int i = 0; i < 20; ++i) {
    bag->timePerSecCount = 1;
    bag->UpdateEquip();
  }
  EXPECT_EQ(bag->hpRegenTmp, 0);
  player->HealthPoint = 50;
  bag->timePerSecCount = 1;
  bag->UpdateEquip();
  EXPECT_EQ(bag->hpRegenTmp, 2);
}
