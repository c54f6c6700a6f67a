#include "engine/input/inject.h"
#include "engine/ui/touch_test.h"
#include "items/pickups/item_drop.h"
#include "items/screens/gui_craft_loader.h"
#include "items/screens/gui_upgrade_item.h"
#include "items/workshop_test.h"

using CraftingTest = WorkshopTest;

TEST_F(CraftingTest, EveryRecipeIsMadeAtAStationOrMendedAtTheBench) {
  Quorvel.Player()->Status.JobIndex = static_cast<int>(JobsName::Chef);
  std::vector<Ref<CrafterSystem>> stations = {Quorvel.Player()->Crafter, station("Shops/BEAR")};
  for (const Ref<CharacterCrafter>& kind : Templates::All<CharacterCrafter>("Stations"))
    if (!kind->Crafts.empty()) stations.push_back(station("Stations/" + kind->object().Name()));
  bag().SetEnabled(false);  // the cook's skill stays as it is set here
  bag().SkilledValue.SkillFoodDifference = 5;
  frames(1);
  const Ref<CharacterRepair> bench = station<CharacterRepair>("Stations/RepairBench");

  for (const Shared<CraftRecipe>& recipe : Quorvel.crafter->Recipes) {
    SCOPED_TRACE(recipe->ItemKey);
    bag().Clear();
    bag().Money = recipe->Price;
    for (const ItemInNeed& need : recipe->ItemNeeds) give(need.Chosen()->Item->ItemKey, need.Chosen()->Num);
    Ref<CrafterSystem> maker;
    for (const Ref<CrafterSystem>& one : stations)
      if (offerOf(*one, recipe->ItemKey)) maker = one;
    if (recipe->Mode == CraftMode::Reparing) {
      EXPECT_FALSE(maker);
      bag().InventoryPeer = (maker = bench)->object();
      bag().MoveItem(give(recipe->ItemKey));
    }
    ASSERT_TRUE(maker);
    const CraftOffer offer = offerOf(*maker, recipe->ItemKey);
    ASSERT_TRUE(maker->Craft(offer, 1));
    EXPECT_TRUE(bag().Items.empty());
    finishJob();
    maker->GetComplated(offer);
    EXPECT_EQ(held(recipe->ItemKey), recipe->NumResult);
    for (const ItemInNeed& need : recipe->ItemNeeds)
      EXPECT_EQ(bag().GetItemNumber(need.Chosen()->Item), need.RemoveAfterUsed ? 0 : 1);
  }
  for (const Ref<ItemData>& thing : Templates::All<ItemData>("Items"))
    EXPECT_TRUE(thing->DurablitiyMax <= 0 || Quorvel.crafter->FindCraftByItem(thing)) << thing->ItemKey;
}

TEST_F(CraftingTest, TwoSlotsCannotShareTheSameWood) {
  const Ref<CrafterSystem> bench = station("Stations/Workbench");
  const CraftOffer offer = offerOf(*bench, "WOODKNIFT");
  offer->Recipe.record = std::make_shared<CraftRecipe>(*offer->Recipe);
  offer->Recipe->ItemNeeds.push_back(offer->Recipe->ItemNeeds.front());
  give("WOOD", 9);
  EXPECT_FALSE(bench->Craft(offer, 1));
  give("WOOD");
  EXPECT_TRUE(bench->Craft(offer, 1));
  EXPECT_EQ(held("WOOD"), 0);
}

TEST_F(CraftingTest, TheVeryToolComesBackAlsoAfterASave) {
  const Ref<CrafterSystem> bench = station("Stations/Workbench");
  give("METAL", 2);
  give("HAMMER")->Durability = 7;
  ASSERT_TRUE(bench->Craft(offerOf(*bench, "NAIL"), 2));
  bench->LoadCraftingData(bench->GetCraftingData());
  finishJob();
  bench->GetComplated(offerOf(*bench, "NAIL"));
  bench->GetComplated(offerOf(*bench, "NAIL"));
  EXPECT_EQ(held("NAIL"), 40);
  ASSERT_EQ(held("HAMMER"), 1);
  EXPECT_EQ(bag().GetCollector("HAMMER")->Durability, 7);
}

TEST_F(CraftingTest, TheWindowCountsChargesAndRefundsHalf) {
  const Ref<CrafterSystem> forge = station("Stations/Forge");
  give("METAL", 4);
  give("COAL", 8);
  bag().Money = 100;
  hud().OpenCraftObject(forge->object());
  const Ref<GUICraftRecipe> row = Find::Named("Recipe_9MM")->Get<GUICraftRecipe>();
  row->NumberChange(9);
  frames(1);
  EXPECT_EQ(row->CraftNum, 2);  // the iron would do for four
  row->Craft(true);
  EXPECT_EQ(std::tuple(bag().Money, held("METAL"), held("COAL")), std::tuple(20, 2, 4));
  frames(1);
  row->CancelCraft();
  row->CancelCraft();
  EXPECT_EQ(std::tuple(bag().Money, held("METAL"), held("COAL")), std::tuple(60, 4, 8));
}

TEST_F(CraftingTest, ADoubleTapOnCollectBeginsNothingAnew) {
  const Ref<CrafterSystem> forge = station("Stations/Forge");
  give("METAL", 4);
  give("COAL", 8);
  bag().Money = 100;
  hud().OpenCraftObject(forge->object());
  const Ref<GUICraftRecipe> row = Find::Named("Recipe_9MM")->Get<GUICraftRecipe>();
  row->Craft(true);
  finishJob();
  frames(60);
  const Vec2 make = TouchTest::Find("Collect")[0].middle + Vec2(60, 0);
  const auto tapThere = [&] {
    Inject::Press(make);
    frames(4);
    Inject::Release();
    frames(8);
  };
  tapThere();
  tapThere();
  EXPECT_EQ(std::pair(bag().Money, bag().Items.empty()), std::pair(60, false));
  frames(40);
  tapThere();
  EXPECT_EQ(bag().Money, 20);
}

TEST_F(CraftingTest, TheRowTellsThatAForgedPieceWouldGoUntilTheWorkBegins) {
  const Ref<CrafterSystem> forge = station("Stations/Forge");
  for (const auto& [key, count] : {std::pair("METAL", 100), {"LEATHER", 20}, {"HAMMER", 1}}) give(key, count);
  bag().Money = 9000;
  const ItemStack plain = give("SWORD");
  give("SWORD")->Data = 3;
  hud().OpenCraftObject(forge->object());
  const Ref<GUICraftRecipe> row = Find::Named("Recipe_LONGSWORD")->Get<GUICraftRecipe>();
  const auto warns = [&] {
    frames(2);
    return row->NeedsText->Text.find("+3") != std::string::npos;
  };
  EXPECT_FALSE(warns()) << "the plain one goes first";
  row->NumberChange(9);
  EXPECT_TRUE(warns()) << "both would go";
  EXPECT_EQ(row->CraftNum, 2);
  row->NumberChange(-1);
  row->Craft(true);
  EXPECT_EQ(plain->Num, 0);
  EXPECT_FALSE(warns()) << "the forged one has not been taken";
  row->CancelCraft();
  bag().RemoveItemByItemKey("SWORD", 1);
  EXPECT_TRUE(warns());
}

TEST_F(CraftingTest, WorkGoesOnInTurnWhileThePlayerIsAway) {
  const Ref<CrafterSystem> forge = station("Stations/Forge");
  Quorvel.timer->GameTime = 1150;
  forge->LoadCraftingData("GOLD*1000*1*0*0*1*^GOLD*0*0*0*0*1*^GOLD*0*0*0*0*1*^GOLD*0*0*0*0*1*^");
  EXPECT_EQ(forge->GetCraftingData(), "GOLD*1000*0*1*1*1*^GOLD*1060*0*1*1*1*^GOLD*1120*1*0*0*1*^GOLD*0*0*0*0*1*^");
}

TEST_F(CraftingTest, WorkGoesOnInTurnWhileThePlayerSleepsBesideIt) {
  const Ref<CrafterSystem> stove = station("Stations/Kitchen");
  give("RICE", 2);
  give("POT");
  give("EGG", 2);
  give("OILCUP", 2);
  for (const char* dish : {"RICECOOKED", "FRIEDEGG"}) EXPECT_TRUE(stove->Craft(offerOf(*stove, dish), 1));
  frames(1);
  Quorvel.timer->SleepHours();
  frames(1);
  for (const CraftJob& job : stove->MyCrafts) EXPECT_TRUE(job->IsComplete) << job->Recipe()->ItemKey;
}

TEST_F(CraftingTest, BadRecordsCostNoGoodOnes) {
  const Ref<CrafterSystem> forge = station("Stations/Forge"), bench = station("Stations/RepairBench");
  const std::string& first = Quorvel.crafter->Recipes.front()->ItemKey;
  const std::pair<const char*, std::string> cases[] = {
      {"", "^"},
      {"^^*^NOTHING*1*1*0*0*1*^", "^"},
      {"GOLD*x*1*0*1*-5*COAL!4@NOTHING!1!!0@^GOLD*0^0*0*0*0*0*99999999*^",
       Str("GOLD*0*0*0*0*1*^", first, "*0*0*0*0*999*^")}};
  for (const auto& [text, kept] : cases) {
    forge->LoadCraftingData(text);
    EXPECT_EQ(forge->GetCraftingData(), kept);
  }
  bench->LoadCraftingData("0*0*0*0*0*1**9^$AXE+1&NOTHING+1++1&AXE+1+5#5#3#0+2&$3");
  EXPECT_EQ(bench->GetCraftingData(), "$AXE+1+5#5#3#0+2&$3");
}

TEST_F(CraftingTest, AJobOrderedAndSavedIsThereOnceAfterALoad) {
  give("RICE", 2);
  give("POT");
  const auto stove = [] { return Find::Named("HomeStove")->Get<CrafterSystem>(); };
  stove()->PreInventory = bag();
  ASSERT_TRUE(stove()->Craft(offerOf(*stove(), "RICECOOKED"), 2));
  Quorvel.playerManager->SaveAtOnce();
  enter();
  EXPECT_EQ(stove()->MyCrafts.size(), 1u);
  EXPECT_EQ(held("RICE") + held("POT"), 0);
}

TEST_F(CraftingTest, WhatIsDoneOnOnesOwnBenchIsSafeWhenTheBenchIsTakenUp) {
  const Ref<CharacterCrafter> bench = station<CharacterCrafter>("Placed/WORKBENCH");
  bag().Money = 10000;
  const CraftOffer offer = bench->GetCraftAble().at(0);
  for (const ItemInNeed& need : offer->Recipe->ItemNeeds) give(need.Chosen()->Item->ItemKey, need.Chosen()->Num);
  ASSERT_TRUE(bench->Craft(offer, 1));
  finishJob();
  frames(2);
  bench->object().SendUpward("OnDead");
  const auto isMade = [&](const Ref<ItemDrop>& drop) { return drop->Item == offer->Recipe->ItemResult; };
  EXPECT_TRUE(std::ranges::any_of(Find::All<ItemDrop>(), isMade));
}

TEST_F(CraftingTest, RepairKeepsTheLevelAndLeavesNoSecondPiece) {
  for (const bool waits : {true, false}) {
    const Ref<CharacterRepair> bench = station<CharacterRepair>("Stations/RepairBench");
    bench->WaitingForPick = waits;
    bag().Clear();
    bag().Money = 1000;
    give("METAL", 5);
    const ItemStack knife = give("KNIFT");
    knife->Durability = 1;
    knife->Data = 9;
    knife->DataUpgrade = "FF0000$";
    bag().InventoryPeer = bench->object();
    ASSERT_TRUE(bag().MoveItem(knife));
    EXPECT_FALSE(bench->Craft(offerOf(*bench, "KNIFT"), 2));
    ASSERT_TRUE(bench->Craft(offerOf(*bench, "KNIFT"), 1));
    bench->LoadCraftingData(bench->GetCraftingData());
    const CraftOffer ticket = offerOf(*bench, "KNIFT");
    finishJob();
    bench->GetComplated(ticket);
    bench->RestoreCraft(ticket);
    ASSERT_EQ(held("KNIFT"), 1);
    const ItemCollector& mended = *bag().GetCollector("KNIFT");
    EXPECT_EQ(std::tuple(mended.GetDurability(), mended.Data, mended.DataUpgrade), std::tuple(1.0f, 9.0f, "FF0000$"));
  }
}

TEST_F(CraftingTest, WhatWasInTheHandComesBackIntoIt) {
  const Ref<CharacterRepair> bench = station<CharacterRepair>("Stations/RepairBench");
  bag().InventoryPeer = bench->object();
  for (const bool isHeld : {true, false})
    for (const bool isMended : {true, false}) {
      bag().Clear();
      bag().Money = 1000;
      const ItemStack axe = give("AXE");
      if (isHeld) bag().EquipItem(axe, false);
      bag().UnEquipItem(axe);  // what is held isn't listed
      ASSERT_TRUE(bag().MoveItem(axe));
      EXPECT_FALSE(bag().IsEquiped("AXE"));
      bench->LoadCraftingData(bench->GetCraftingData());
      const CraftOffer ticket = offerOf(*bench, "AXE");
      if (isMended) {
        for (const ItemInNeed& need : ticket->Recipe->ItemNeeds) give(need.Chosen()->Item->ItemKey, need.Chosen()->Num);
        ASSERT_TRUE(bench->Craft(ticket, 1));
        finishJob();
        bench->GetComplated(ticket);
      } else {
        bench->RestoreCraft(ticket);
      }
      EXPECT_EQ(bag().IsEquiped("AXE"), isHeld);
    }
}

TEST_F(CraftingTest, TheForgeAsksBeforeWhatIsHardToComeByAgain) {
  GUIUpgradeItem& forge = *hud().UpgradeItemGUI;
  for (const auto& [key, asks] : {std::pair("AK47", true), {"PIRATEHELM", true}, {"SWORD", false}}) {
    forge.Upgrading = false;
    forge.SelectUpgrade(give(key));
    EXPECT_EQ(forge.Upgrading, !asks) << key;
  }
}

TEST_F(CraftingTest, TheForgeDecidesAtOnceAndTakesACardBeforeTheWeapon) {
  GUIUpgradeItem& forge = *hud().UpgradeItemGUI;
  const ItemStack sword = give("SWORD");
  forge.SelectUpgrade(sword);
  forge.Upgrade();
  EXPECT_EQ(sword->Data, 0);  // without materials
  give("COAL", 4);
  give("METAL", 2);
  forge.Upgrade();
  EXPECT_EQ(std::tuple(sword->Data, held("COAL"), held("METAL")), std::tuple(1.0f, 0, 0));
  sword->Data = 9;
  EXPECT_EQ(forge.SuccessChance(), 20);

  give("INS");
  Quorvel.gameData->UpgradeItem(sword, 2, -1, forge);
  EXPECT_EQ(std::tuple(held("SWORD"), held("INS")), std::tuple(1, 0));
  Quorvel.gameData->UpgradeItem(sword, 2, -1, forge);
  EXPECT_EQ(held("SWORD"), 0);
}
