#include "core/map/mini_map.h"
#include "engine/time/clock.h"
#include "hud/feedback/action_texts.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"
#include "items/screens/gui_selling.h"
#include "items/trade/chests.h"
#include "items/trade/shops.h"
#include "items/workshop_test.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"

class TradeTest : public WorkshopTest {
 protected:
  Ref<Object> meet(const std::string& key) {
    const Ref<Object> person = Object::Copy(Templates::Load("NPCS/" + key), Quorvel.Player()->object().Position());
    frames(2);
    return person;
  }
  static Ref<GUIItem> slotOf(const GUIItemsLoader& list, const std::string& key) {
    for (const Ref<GUIItem>& slot : list.object().GetAllBelow<GUIItem>())
      if (slot->Item == item(key) && !slot->object().IsDoomed()) return slot;
    return {};
  }
};

TEST_F(TradeTest, AShelfFillsWithTheQuestsAndTheMonth) {
  const Ref<Object> seller = meet("LED");
  hud().OpenNPCInventory(seller);
  EXPECT_TRUE(slotOf(*hud().inventory2, "CORNSEED"));
  EXPECT_FALSE(slotOf(*hud().inventory2, "STRAWSEED"));
  hud().CloseAll();
  Quorvel.playerQuest->AddCompleteKey("LED2");
  hud().OpenNPCInventory(seller);
  bag().Money = item("STRAWSEED")->Price + 1;
  slotOf(*hud().inventory2, "STRAWSEED")->Buy();
  hud().tradeNumDialog->YesNumber();
  EXPECT_EQ(std::tuple(held("STRAWSEED"), bag().Money), std::tuple(1, 1));

  Clock::SetToday({.year = 2024, .month = 9});
  const Ref<CharacterInventory> cart = meet("MERCH")->Get<CharacterInventory>();
  EXPECT_TRUE(cart->GetCollector("HONEY"));
  EXPECT_FALSE(cart->GetCollector("BOOK"));
}

TEST_F(TradeTest, ThePaperOffersOnlyWhatThePurseAllows) {
  hud().OpenNPCInventory(meet("LED"));
  slotOf(*hud().inventory2, "CORNSEED")->GetDetail();
  for (const int money : {0, 1000}) {
    bag().Money = money;
    frames(1);
    EXPECT_EQ(hud().itemDetail->BuyBT->IsActive(), money > 0);
  }
}

TEST_F(TradeTest, ASlingshotComesAsLoadedAsItIsShown) {
  bag().Money = 250;
  hud().OpenNPCInventory(meet("NIG"));
  const Ref<GUIItem> shown = slotOf(*hud().inventory2, "SLINGS");
  frames(1);
  ASSERT_TRUE(shown->Collector->Inventory->Buy(item("SLINGS"), 1));
  EXPECT_EQ(bag().GetCollector("SLINGS")->Ammo, shown->Collector->Ammo);
}

TEST_F(TradeTest, APresentLeavesTheBagAndIsRemembered) {
  give("COFFEE", 3);
  hud().OpenGive(meet("FAT"));
  slotOf(*hud().inventory1, "COFFEE")->GiveNPC();
  hud().tradeNumDialog->YesNumber();
  EXPECT_EQ(held("COFFEE"), 0);
  EXPECT_TRUE(Quorvel.playerManager->IsEvented("GIVE_COFFEE_TO_FAT"));
  EXPECT_GT(Quorvel.relationshipManager->GetRelationLevel("FAT"), 0);
}

TEST_F(TradeTest, ThePaperClosesWithTheLastPiece) {
  const Ref<CharacterInventory> chest = Find::Named("Chest")->Get<CharacterInventory>();
  chest->AddItemByItemData(item("WOOD"), 2);
  chest->AddItemByItemData(item("ROPE"), 2);
  give("CORN");
  hud().OpenChestInventory(chest->object());
  slotOf(*hud().inventory2, "WOOD")->GetDetail();
  frames(1);
  hud().itemDetail->Transfer();
  hud().tradeNumDialog->YesNumber();
  frames(2);
  EXPECT_EQ(held("WOOD"), 2);
  EXPECT_FALSE(hud().itemDetail->object().IsActive()) << "another press would move the rope";
}

TEST_F(TradeTest, TheWholesalerTakesAllProductsButGrass) {
  const Ref<GlobalSell> scale = thing<GlobalSell>();
  int worth = 0;
  for (const char* key : {"CORN", "EGG", "DURIAN", "JAYSOUP"})
    worth += 10 * static_cast<int>(static_cast<float>(item(key)->Price) * scale->SellPriceMult);
  for (const char* key : {"CORN", "EGG", "DURIAN", "JAYSOUP", "GRASS", "WOOD"}) give(key, 10);
  Quorvel.playerQuest->StartAcceptQuest(NPCQuestList::Defined("BOX11"));  // asks for four eggs
  give("EGG", 4);
  scale->SellAllPlant();
  hud().PopUp->callBack1Tmp();
  EXPECT_EQ(bag().Money, worth);
  EXPECT_EQ(std::tuple(bag().Items.size(), held("GRASS"), held("WOOD"), held("EGG")), std::tuple(3u, 10, 10, 4));
}

TEST_F(TradeTest, WhatAnErrandAsksForIsNoPresent) {
  Quorvel.playerQuest->StartAcceptQuest(NPCQuestList::Defined("BOX3"));  // asks for earth and cloth
  for (const char* key : {"DIRT", "ROSE"}) give(key, 20);
  hud().OpenGive(meet("BOX"));
  EXPECT_FALSE(slotOf(*hud().inventory1, "DIRT")->Available);
  EXPECT_TRUE(slotOf(*hud().inventory1, "ROSE")->Available);
}

TEST_F(TradeTest, WhatComesInPushesOlderNewsOutOfTheFeed) {
  for (const char* key : {"ROSE", "SALT", "WOOD", "EGG", "MILK", "CORN"}) give(key);
  frames(2);
  EXPECT_EQ(Find::All<GUIActionText>().size(), 4u);
}

TEST_F(TradeTest, LootIsSoldInOneGoButForWhatIsOfUse) {
  Quorvel.playerQuest->StartAcceptQuest(NPCQuestList::Defined("BOY2"));  // asks for bones
  const std::vector<std::string> kept = {"AMMO", "ARROW", "PIGFEED", "BOOK", "RING", "COFFEE", "COAL", "DIRT", "BONE"};
  for (const std::string& key : kept) give(key, 50);
  give("GOODIRON", 3);
  give("WOOD", 30);
  const Ref<Object> smith = meet("BLS");
  hud().OpenNPCInventory(smith);
  Quorvel.CurrentTalkingTo = smith;
  hud().inventory1->SellAllJunk();
  hud().PopUp->callBack1Tmp();
  for (const std::string& key : kept) EXPECT_EQ(held(key), 50) << key;
  EXPECT_EQ(bag().Money, 3 * item("GOODIRON")->Price / 2 + 30 * item("WOOD")->Price / 2);
}

TEST_F(TradeTest, OnePurchaseIsEnoughForAnErrandOfThatPlace) {
  const auto mostAskedOf = [](const CharacterInventory& shop, const std::string& neighbour) {
    int most = 0;
    const Ref<NPCQuestList> giver = NPCManager::GetNPCQuestList(neighbour);
    for (const auto& quest : giver ? giver->QuestAll : std::vector<Shared<NPCQuestInstance>>())
      for (const QuestObjective& objective : quest->Objective)
        if (objective.Item && shop.GetItemNumber(objective.Item) > 0) most = std::max(most, objective.Num);
    return most;
  };
  for (const Ref<MapPoint>& place : hud().MiniMap->MapPoint)
    for (const std::string& seller : place->HasKeys) {
      const Ref<NPCCharacter> form = NPCManager::FindNPCObjectResourceByKey(seller);
      const Ref<CharacterInventory> shop = form ? form->Get<CharacterInventory>() : nullptr;
      if (!shop || shop->LimitedSell == 0) continue;
      for (const std::string& neighbour : place->HasKeys)
        EXPECT_GE(shop->LimitedSell, mostAskedOf(*shop, neighbour)) << seller << " for " << neighbour;
    }
}

TEST_F(TradeTest, WhatCannotBeHadAgainIsNeverSoldUnasked) {
  Quorvel.Player()->IsSelling = true;
  GUISelling& customer = *hud().SellingDialog;
  customer.isKeep = true;
  const auto isSold = [&](const ItemStack& stack) {
    hud().OpenShopSelling();
    EXPECT_EQ(customer.item, stack);
    frames(60);
    const bool isGone = !stack->Item;
    EXPECT_FALSE(customer.object().IsShown()) << "the next one would wait";
    bag().Clear();
    return isGone;
  };
  const ItemStack forged = give("LONGSWORD");
  forged->Data = 3;
  EXPECT_FALSE(isSold(forged));
  for (const char* key : {"PIRATEHELM", "AXE", "RING", "RESETPILL"}) EXPECT_FALSE(isSold(give(key))) << key;
  for (const char* key : {"WOOD", "CORN", "EGG"}) EXPECT_TRUE(isSold(give(key))) << key;
  Quorvel.playerQuest->StartAcceptQuest(NPCQuestList::Defined("BOY2"));  // asks for bones
  EXPECT_FALSE(isSold(give("BONE")));
}

TEST_F(TradeTest, ACustomerTakesTheAskedPieceAtAFairPriceOnly) {
  give("SWORD")->Data = 5;
  const ItemStack plain = give("SWORD");
  Quorvel.Player()->IsSelling = true;
  GUISelling& customer = *hud().SellingDialog;
  for (const bool isFair : {false, true}) {
    hud().OpenShopSelling();
    customer.item = plain;
    customer.AcceptSell();
    EXPECT_EQ(held("SWORD"), 2) << "whoever pressed there didn't see the customer come";
    frames(16);
    customer.EndEdit(Str(customer.priceShouldbe + (isFair ? 0 : customer.priceShouldbe / 2)));
    customer.AcceptSell();
    EXPECT_EQ(bag().Money, isFair ? customer.priceShouldbe : 0);
  }
  ASSERT_EQ(held("SWORD"), 1);
  EXPECT_EQ(bag().GetCollector("SWORD")->Data, 5);
  EXPECT_TRUE(Quorvel.Player()->IsSelling);
}

TEST_F(TradeTest, JoinedChestsShowWhatGoesIntoEither) {
  const Ref<CopyChest> join = thing<CopyChest>();
  join->FromChest = thing<CharacterInventory>();
  join->TargetChest = thing<CharacterInventory>();
  join->FromChest->AddItemByItemData(item("WOOD"), 2);
  frames(1);
  join->TargetChest->AddItemByItemData(item("ROPE"), 1);
  join->TargetChest->RemoveItemByItemKey("WOOD", 2);
  frames(1);
  EXPECT_EQ(join->FromChest->GetItemNumber("ROPE"), 1);
  EXPECT_EQ(join->FromChest->Items.size(), 1u);

  join->FromChest->AddItemByItemData(item("WOOD"), 2);
  join->TargetChest->AddItemByItemData(item("MILK"), 1);
  join->TargetChest->RemoveItemByItemKey("ROPE", 1);
  frames(1);
  EXPECT_EQ(join->TargetChest->GetItemNumber("WOOD"), 2) << "both changed in one frame";
  EXPECT_EQ(join->FromChest->GetItemNumber("MILK"), 1);
  EXPECT_EQ(join->FromChest->GetItemNumber("ROPE"), 0);
}
