#include "core/clock/timers.h"
#include "core/ext/record.h"
#include "engine/input/inject.h"
#include "hud/player_hud.h"
#include "world/building/construction_object.h"
#include "world/farming/fertilizer.h"
#include "world/farming/holes.h"
#include "world/farming/peting_object.h"
#include "world/farming/plant.h"
#include "world/farming/water.h"
#include "world/interaction/sleeper.h"
#include "world/yard_test.h"

class FarmingTest : public YardTest {
 protected:
  void digBed(float x) {
    standAt(x - 1);
    use("HOE");
    use("HOE");
  }
  static Ref<Plant> ripe(const std::string& seed, float x) {
    const Ref<Plant> plant = put<Plant>(seed, x);
    plant->GrowTime = plant->GrowTimeMax;
    plant->GetWet();
    plant->FruitCount = 1;
    return plant;
  }
};

TEST_F(FarmingTest, EverySeedGrowsWhileThePlayerIsAwayAndGivesItsFruit) {
  std::vector<std::string> seeds;
  for (const Ref<ItemData>& seed : Quorvel.itemManager->Items)
    if (seed->Mod.UseType == DoActionType::Plant) seeds.push_back(seed->ItemKey);
  ASSERT_GE(seeds.size(), 29u);
  for (size_t i = 0; i < seeds.size(); ++i) {
    SCOPED_TRACE(seeds[i]);
    digBed(kField + static_cast<float>(i));
    use(seeds[i]);
    ASSERT_TRUE(placed<Plant>(seeds[i]));
  }
  for (const Ref<Plant>& plant : Find::All<Plant>()) plant->GetWet();
  stayAway(4800);

  for (const std::string& seed : seeds) {
    SCOPED_TRACE(seed);
    const Ref<Plant> plant = placed<Plant>(seed);
    ASSERT_TRUE(plant && plant->Hole);
    const std::string fruit = plant->Fruit->ItemKey;
    const int before = owned(fruit), each = plant->DropFruitNum;
    const bool once = plant->HavestAndDead;
    plant->Havesting(player().object());
    frames(1);
    EXPECT_EQ(owned(fruit), before + each);
    EXPECT_EQ(!plant, once);
    if (!plant) continue;
    while (plant->FruitCount > 0) plant->Havesting(player().object());
    standAt(plant->object().Position().x);
    frames(3);
    EXPECT_TRUE(std::ranges::any_of(plant->RendererGrow, [](const auto& stage) { return stage->object().IsActive(); }))
        << "a tree without fruit is still a tree";
  }
}

TEST_F(FarmingTest, NobodyDigsOutOfAHammock) {
  const Ref<Sleeper> hammock = put<Sleeper>("HAMMOCK", kField);
  for (const bool lies : {true, false}) {
    game_->Send("Hold", "HOE");
    frames(2);
    if (lies) hammock->Select();
    player().Attack();
    frames(90);
    EXPECT_EQ(Find::All<PlantHole>().empty(), lies);
    hammock->object().Hide();
    frames(2);
  }
}

TEST_F(FarmingTest, AHoleTakesTwoStrokesAndEachHoleOneSeed) {
  use("HOE");
  use("CORNSEED");
  EXPECT_FALSE(placed("CORNSEED"));
  use("HOE");
  EXPECT_EQ(Find::All<PlantHole>().size(), 1u);
  digBed(kField + 2);
  digBed(kField + 3);
  standAt(kField);
  bag().RemoveItemByItemKey("CORNSEED", bag().GetItemNumber("CORNSEED"));
  give("CORNSEED", 2);
  use("CORNSEED");
  EXPECT_EQ(Quorvel.objectManager->SeedPlaced("CORNSEED"), 2);
  EXPECT_EQ(bag().GetItemNumber("CORNSEED"), 0);

  stayAway(3700);  // the empty one closes
  EXPECT_EQ(Find::All<PlantHole>().size(), 2u);
  for (const Ref<Plant>& corn : Find::All<Plant>()) corn->object().Destroy();
  for (const Ref<PlantHole>& bed : Find::All<PlantHole>()) bed->GetStart();
  frames(120);
  EXPECT_EQ(Find::All<PlantHole>().size(), 2u) << "their age begins when the crop is gone";
}

TEST_F(FarmingTest, WhatIsDugByTheEndOfThePlaceTakesASeed) {
  digBed(81);
  use("CORNSEED");
  EXPECT_TRUE(placed("CORNSEED"));
}

TEST_F(FarmingTest, EachPouringTakesOneUnitAndWatersAllInReach) {
  const Ref<Plant> near = put<Plant>("CORNSEED", kField + 1), beside = put<Plant>("CORNSEED", kField + 2),
                   far = put<Plant>("CORNSEED", kField + 10);
  use("WATERCAN");
  EXPECT_EQ(near->waterFactor, 0);  // it is empty
  Find::First<WellObject>()->FillingWater();
  use("WATERCAN");
  EXPECT_GT(near->Water, 9);
  EXPECT_GT(beside->Water, 9);
  EXPECT_EQ(far->waterFactor, 0);
  use("WATERCAN");
  standAt(kField + 20);
  use("WATERCAN");
  EXPECT_EQ(bag().GetPrimaryEquipCollector()->Data, 7);
}

TEST_F(FarmingTest, NoHoleHoldsInThePondNorBehindTheEnd) {
  for (const float x : {16.0f, 82.2f}) digBed(x);
  EXPECT_TRUE(Find::All<PlantHole>().empty());
}

TEST_F(FarmingTest, ABlowThatComesTooEarlyLeavesThePickingAlone) {
  for (const int wait : {1, 3, 5}) {
    SCOPED_TRACE(wait);
    const Ref<Plant> corn = ripe("CORNSEED", kField + 1);
    frames(2);
    const int before = owned("CORN");
    player().Havest(corn->object());
    frames(wait);
    player().Attack();
    player().UnAttack();
    frames(150);
    EXPECT_GT(owned("CORN"), before);
  }
}

TEST_F(FarmingTest, WhoHasJustStruckOrSitsPicksAtTheFirstTry) {
  for (const bool sits : {false, true}) {
    const Ref<Plant> corn = ripe("CORNSEED", kField + 1);
    const int before = owned("CORN");
    if (sits) {
      player().Rest(1);
    } else {
      player().Attack();
      frames(20);
      player().UnAttack();
    }
    player().Havest(corn->object());
    frames(150);
    EXPECT_GT(owned("CORN"), before) << (sits ? "seated" : "after a blow");
  }
}

TEST_F(FarmingTest, CornGrowsAsFastWhetherOneStaysOrGoesIfItIsWatered) {
  Quorvel.timer->TimeTravel(100000);  // an old world: its age is no time away
  put<Plant>("CORNSEED", kField + 1)->GetWet();
  put<Plant>("CARROTSEED", kField + 2);
  const Ref<Plant> farther = put<Plant>("ONIONSEED", kField + 12);
  farther->GetWet();
  frames(1200);
  EXPECT_NEAR(placed<Plant>("CORNSEED")->GrowTime, 20, 2);
  EXPECT_NEAR(farther->GrowTime, 20, 6) << "it lives in longer steps";
  const float water = placed<Plant>("CORNSEED")->Water, thirst = placed<Plant>("CORNSEED")->WaterUsage;
  stayAway(300);
  EXPECT_EQ(placed<Plant>("CORNSEED")->FruitCount, 0);
  EXPECT_NEAR(placed<Plant>("CORNSEED")->Water, water - 300 * thirst, 15 * thirst) << "only for the time away";
  stayAway(300);
  EXPECT_EQ(placed<Plant>("CORNSEED")->FruitCount, 1);
  EXPECT_EQ(placed<Plant>("CARROTSEED")->GrowTime, 0);
}

TEST_F(FarmingTest, CornLosesNoTimeToJourneys) {
  put<Plant>("CORNSEED", kField + 1)->GetWet();
  frames(60);
  const int64_t sown = GameNow();
  for (int journey = 0; journey < 5; ++journey) {
    Quorvel.timer->TimeTravel(30);  // on the way home
    frames(240);
    stayAway(10);
  }
  EXPECT_NEAR(placed<Plant>("CORNSEED")->GrowTime, GameNow() - sown, 4);
}

TEST_F(FarmingTest, ANightBesideATomatoBringsAsManyFruitsAsANightAway) {
  const Ref<Plant> tomato = put<Plant>("TOMATOSEED", kField + 1);
  tomato->GrowTime = tomato->GrowTimeMax;
  tomato->GetWet();
  frames(2);
  Quorvel.timer->TimeTravel(static_cast<float>(2 * tomato->SpawnTimeMax));
  EXPECT_EQ(tomato->FruitCount, 2);
}

TEST_F(FarmingTest, RainSprinklersAndFertilizerEachMakeTheirDifference) {
  const Ref<Plant> sprinkled = put<Plant>("CORNSEED", kField + 1), far = put<Plant>("CARROTSEED", kField + 20);
  const Ref<ObjectSprinker> sprinkler = put<ObjectSprinker>("WOODSPRINKER", kField + 2);
  sprinkler->StartTime = 0;
  sprinkler->EndTime = 2;
  frames(30);
  EXPECT_EQ(sprinkled->waterFactor, 0);  // no tank
  put<ConstructionObject>("TANK", kField + 8)->ApplyData("3,0,0");
  frames(90);
  EXPECT_GT(sprinkled->Water, 9);
  EXPECT_GT(sprinkled->GrowTime, 0);
  EXPECT_EQ(far->waterFactor, 0);

  Quorvel.world->StartRain(30, false);
  frames(2);
  EXPECT_EQ(far->Water, 10);

  far->Fertilizer->Receiving(0.5f);
  stayAway(10);
  EXPECT_EQ(placed<Plant>("CARROTSEED")->BonusGrowTime, 0.5f);
  EXPECT_EQ(placed<Plant>("CORNSEED")->BonusGrowTime, 0);
  stayAway(3000);
  EXPECT_EQ(placed<Plant>("CARROTSEED")->BonusGrowTime, 0);
}

TEST_F(FarmingTest, WhoeverPressesOnAndOnHarvestsAllInReachAndOpensNoLetterBox) {
  Inject::ReadKeyTable();
  standAt(10);  // the box is before the house
  for (const float x : {9, 10, 11, 12}) ripe("POTATOSEED", x);
  frames(30);
  for (int i = 0; i < 60; ++i) {
    Inject::HoldKey("E"), frames(4);
    Inject::ReleaseKey("E"), frames(16);
    ASSERT_FALSE(Quorvel.HUD->IsOption()) << "by press " << i;
  }
  EXPECT_TRUE(Find::All<Plant>().empty());
}

TEST_F(FarmingTest, FruitFallsDueByTheDiscountedPeriodAndNeverWithoutEnd) {
  const struct {
    int64_t period, waited;
    float discount;
    int fruits;
  } cases[] = {{60, 59, 0, 0}, {60, 130, 0, 2}, {60, 30, 0.5f, 1}, {60, 1000000, 0, 4}, {0, 50, 0, 4}};
  for (const auto& [period, waited, discount, fruits] : cases) {
    const Ref<Plant> plant = put<Plant>("TOMATOSEED", kField + 1);
    plant->GrowTimeMax = 0;
    plant->SpawnTimeMax = period;
    plant->GetWet();
    frames(1);
    plant->ActualSpawnTimeMax *= discount > 0 ? discount : 1;
    plant->SpawnTime = waited;
    plant->LifetimeUpdate(1);
    EXPECT_EQ(plant->FruitCount, fruits) << period << ' ' << waited;
  }
}

TEST_F(FarmingTest, FertilizerHurriesFruitAlsoSecondBySecond) {
  const Ref<Plant> plant = put<Plant>("TOMATOSEED", kField + 1);
  plant->GrowTimeMax = 0;
  plant->SpawnTimeMax = 1000;
  plant->GetWet();
  frames(1);
  const int64_t before = plant->SpawnTime;
  plant->BonusSpawnTime = 0.25f;
  for (int second = 0; second < 40; ++second) plant->LifetimeUpdate(1);
  EXPECT_EQ(plant->SpawnTime - before, 50);
}

TEST_F(FarmingTest, ATankIsAsFullAsItWasLeft) {
  const Ref<ConstructionObject> tank = put<ConstructionObject>("TANK", kField + 2);
  tank->ApplyData("3,0,0");
  frames(2);
  for (int i = 0; i < 10; ++i) tank->object().GetBelow<WellObject>()->FillingWater();
  stayAway(1);
  EXPECT_NEAR(placed("TANK")->object().GetBelow<WellObject>()->Water, 50, 10);
}

TEST_F(FarmingTest, APumpSharesItsWaterAmongTheWellsThatAreNotFull) {
  const Ref<WellObject> open = thing<WellObject>(), shut = thing<WellObject>();
  open->ApplyData(Record::Of(2, GameNow(), true));
  shut->ApplyData(Record::Of(2, GameNow(), false));
  const Ref<ObjectPumpWater> pump = put<ObjectPumpWater>("PUMP", kField);
  pump->started();
  pump->LifetimeUpdate(3);
  EXPECT_FLOAT_EQ(open->Water, 3);
  EXPECT_FLOAT_EQ(shut->Water, 2);
}

TEST_F(FarmingTest, ATroughKeepsWhatItIsGivenRightAfterALoadAndReturnsItWhenTakenUp) {
  const Ref<PetingObject> trough = put<PetingObject>("TROUGH", kField + 1);
  give("GRASS", 1);
  give("PIGFEED", 1);
  trough->ApplyData("10");
  for (int presses = 0; presses < 3; ++presses) {
    frames(2);
    trough->Active();
  }
  frames(200);
  EXPECT_EQ(trough->FoodHas, 10 + 50 + 5);
  stayAway(1);
  EXPECT_EQ(placed<PetingObject>("TROUGH")->FoodHas, 65);

  placed("TROUGH")->Removeit();
  EXPECT_EQ(owned("PIGFEED"), 1);
  EXPECT_EQ(owned("GRASS"), 3);
}

TEST_F(FarmingTest, OnlyAnAxeFellsWhatWasSownAndAnUnripePlantLeavesNothing) {
  put("CORNSEED", kField + 1);
  put("DURIANSEED", kField + 1.5f);
  for (const char* tool : {"HOE", "HAMMER"}) use(tool);
  EXPECT_EQ(placed<Plant>("CORNSEED")->HealthPoint, placed<Plant>("CORNSEED")->HealthPointMax);
  player().PerformanceAdditive = 100;
  for (int blows = 0; blows < 5; ++blows) use("AXE");
  EXPECT_TRUE(placed("CORNSEED") && placed("DURIANSEED")) << "the blows were meant for something beside them";
  for (int blows = 0; blows < 40 && (placed("CORNSEED") || placed("DURIANSEED")); ++blows) use("AXE");
  EXPECT_FALSE(placed("CORNSEED") || placed("DURIANSEED"));
  EXPECT_EQ(owned("CORN"), 0);
  EXPECT_EQ(Quorvel.objectManager->SeedPlaced("CORNSEED"), 0);
}
