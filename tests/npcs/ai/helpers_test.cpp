#include "npcs/ai/scene_habits.h"
#include "outing_test.h"

using HelpersTest = OutingTest;

TEST_F(HelpersTest, AHealerWaitsForTheFriendshipThatItAsksFor) {
  goToEmptyField();
  const Ref<AIController> healer = put("NPCS/SKL_FB", 27)->Get<AIController>();
  healer->SetLeader(player().object());
  healer->CanHeal = true;
  healer->RelationBefore = 2;
  player().HealthPoint = 20;
  seconds(5);
  EXPECT_LT(player().HealthPoint, 40);
  healer->CanHealDirectly = true;
  EXPECT_TRUE(within(6, [] { return player().HealthPoint > 60; }));
}

TEST_F(HelpersTest, ABountyIsPaidOnlyForTheDead) {
  goToEmptyField();
  const int32_t money = player().Inventory->Money;
  const Ref<NPCCharacter> slain = put("NPCS/RAT", 40), vanished = put("NPCS/RAT", 41);
  slain->ApplyBounty({}, 0.4f);
  vanished->ApplyBounty({}, 50);
  kill(*slain);
  vanished->object().Destroy();
  seconds(0.1f);
  EXPECT_EQ(player().Inventory->Money, money + 1);
}

TEST_F(HelpersTest, APersonTakesCoverUntilTheBoarHasGone) {
  goToEmptyField();
  const Ref<NPCCharacter> monk = put("NPCS/MONK", 38), boar = put("NPCS/WILD", 40);
  boar->Get<AIController>()->IsStayed = true;
  thing<HideWhenEnemyClosed>()->HideObjects.emplace_back().NPCKey = "MONK";
  seconds(5);
  EXPECT_FALSE(monk->object().IsShown());
  kill(*boar);
  seconds(2.5f);
  EXPECT_FALSE(monk->object().IsShown());
  seconds(1);
  EXPECT_TRUE(monk->object().IsShown());
}
