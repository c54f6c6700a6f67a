#include "core/game_data.h"
#include "engine/data/templates.h"
#include "engine/drawing/camera.h"
#include "engine/input/inject.h"
#include "npcs/ai/ai_controller.h"
#include "world/farming/plant.h"
#include "world/resources/resource_havest.h"
#include "world/resources/resource_object.h"
#include "world/yard_test.h"

using ResourcesTest = YardTest;

TEST_F(ResourcesTest, TreesAndRocksGiveWayToTheirToolStayBrokenAndComeBack) {
  const struct {
    const char *name, *tool, *wrongTool, *gives;
  } cases[] = {{"TREE", "AXE", "PICKAXE", "WOOD"}, {"ROCK", "PICKAXE", "AXE", "STONE"}};
  for (const auto& [name, tool, wrongTool, gives] : cases) {
    SCOPED_TRACE(name);
    auto resource = [name = name] { return Find::Named(name)->Get<ResourceObject>(); };
    standAt(resource()->object().Position().x - 1);
    use(wrongTool);
    EXPECT_EQ(resource()->HealthPoint, 60);
    for (int blows = 0; blows < 60 && resource()->IsAlive; ++blows) use(tool);
    EXPECT_GE(owned(gives), 2);
    stayAway(100);
    EXPECT_FALSE(resource()->IsAlive);
    stayAway(900);
    EXPECT_EQ(resource()->HealthPoint, 60);
  }
}

TEST_F(ResourcesTest, OneTouchPicksABushBareAndItGivesNoMoreUntilItIsBack) {
  auto bush = [] { return Find::Named("WILDROSE")->Get<ResourceHavest>(); };
  standAt(bush()->object().Position().x + 1);
  player().Havest(bush()->object());
  frames(400);
  EXPECT_EQ(bag().GetItemNumber("ROSE"), 3);
  bush()->Havesting(player().object());
  stayAway(100);
  EXPECT_EQ(bush()->Resource, 0);
  EXPECT_EQ(bag().GetItemNumber("ROSE"), 3);
  stayAway(600);
  EXPECT_EQ(bush()->Resource, 3);
}

TEST_F(ResourcesTest, TwoBushesThatWereBegunDontCallEachOtherOff) {
  Ref<ResourceHavest> bushes[2];
  for (Ref<ResourceHavest>& bush : bushes)
    bush = Object::Copy(Templates::Load("Wild/WILDROSE"), player().object().Position() + Vec3(1, 0))
               ->Get<ResourceHavest>();
  player().Havest(bushes[0]->object());
  for (int i = 0; i < 300 && !bushes[0]->picked; ++i) frames(1);
  bushes[1]->picked = true;
  frames(600);
  EXPECT_EQ(bag().GetItemNumber("ROSE"), 6);
}

TEST_F(ResourcesTest, ADoubleTapPicksAFruitLikeOneTap) {
  Object::Copy(Templates::Load("Wild/RIPEBANANAS"), player().object().Position() + Vec3(1, 0));
  frames(60);
  for (int tap = 0; tap < 2; ++tap) {
    Inject::Press(Camera::Main()->ToScreen(Find::Named("Fruit")->Position()));
    frames(4);
    Inject::Release();
    frames(8);
  }
  frames(200);
  EXPECT_EQ(bag().GetItemNumber("BANANA"), 1);
}

TEST_F(ResourcesTest, WhatFindsNoRoomInTheBagStaysOnTheBushAndNobodyAsksAgain) {
  const Ref<ResourceHavest> bush = Find::Named("WILDROSE")->Get<ResourceHavest>();
  standAt(bush->object().Position().x + 1);
  const Ref<AIController> chin =
      Object::Copy(Templates::Load("NPCS/CHIN"), bush->object().Position())->Get<AIController>();
  ASSERT_TRUE(chin->FindResourceObject());
  bag().Clear();
  bag().SpaceLimitBase = item("ROSE")->SpaceUsed * 1.5f;
  frames(2);
  player().Havest(bush->object());
  frames(400);
  EXPECT_EQ(bag().GetItemNumber("ROSE"), 1);
  EXPECT_EQ(bush->Resource, 2);
  EXPECT_FALSE(bush->picked);
  EXPECT_EQ(Quorvel.gameData->VarFinding, 1);
  EXPECT_FALSE(chin->FindResourceObject());
}

TEST_F(ResourcesTest, AWildPalmBearsOnlyWithTimeNotWithEveryVisit) {
  travel("woodpalm", "PLM");
  const Ref<Plant> palm = Find::First<Plant>();
  ASSERT_EQ(palm->FruitCount, 2);
  for (int i = 0; i < 5; ++i) palm->Havesting({});
  EXPECT_EQ(owned("PALM"), 2);
  stayAway(10);
  EXPECT_EQ(Find::First<Plant>()->FruitCount, 0);
  stayAway(3000);
  EXPECT_EQ(Find::First<Plant>()->FruitCount, 2);
}

TEST_F(ResourcesTest, WhoTapsOnAndOnWhileWalkingThereGetsTheFruit) {
  Object::Copy(Templates::Load("Wild/RIPEBANANAS"), player().object().Position() + Vec3(5, 0));
  frames(60);
  for (int tap = 0; tap < 20 && Find::Named("Fruit"); ++tap) {
    if (tap == 4) player().object().SetPosition(player().object().Position() + Vec3(4, 0));
    Inject::Press(Camera::Main()->ToScreen(Find::Named("Fruit")->Position()));
    frames(4);
    Inject::Release();
    frames(12);
  }
  EXPECT_EQ(bag().GetItemNumber("BANANA"), 1);
}
