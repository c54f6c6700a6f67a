#include "characters/looks/split_character.h"
#include "core/clock/game_timer.h"
#include "items/definitions/item_data.h"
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

TEST_F(HelpersTest, AtTheFestivalAVillagerSplashesAndHurtsNobody) {
  goToEmptyField();
  const Ref<NPCCharacter> boy = put("NPCS/BOY", 26);
  const Ref<AISongkran> habit = boy->Get<AISongkran>();
  seconds(1);
  EXPECT_FALSE(habit->Bukket->IsShown());
  habit->ActiveOnMonth = Quorvel.timer->WorldDate.Month + 1;
  habit->ActiveOnDay = 0;
  const float whole = player().HealthPoint;
  EXPECT_TRUE(within(20, [&] { return bool(Find::Named(habit->SongkranEffect->Name())); }));
  EXPECT_GT(Audio::PlayedCount("splash"), 0);
  EXPECT_TRUE(habit->Bukket->IsShown());
  EXPECT_GE(player().HealthPoint, whole);
  habit->ActiveOnDayEnd = 0;
  seconds(0.1f);
  EXPECT_FALSE(boy->IsSongKran || boy->Get<AIController>()->ChoosedEnemy);
}

TEST_F(HelpersTest, ADoubleHoldsASwordForABowFightsAndFades) {
  goToEmptyField();
  player().Status.STR = player().Status.AGI = 50;
  player().Status.NextLevel(20);
  Find::Named("Game")->Send("Hold", std::string("BOW"));
  seconds(0.2f);
  const Ref<NPCCharacter> twin = put("Skills/Double", 27), rat = put("NPCS/RAT", 30);
  twin->Get<SplitCharacter>()->LifeTime = 10;
  EXPECT_TRUE(twin->Get<CharacterInventory>()->IsEquiped("SWORD"));
  EXPECT_TRUE(within(9, [&] { return !rat; }));
  EXPECT_TRUE(within(10, [&] { return !twin; }));
  EXPECT_TRUE(player().Inventory->IsEquiped("BOW"));
}

TEST_F(HelpersTest, OnlyThePlayersOwnBlowsStealLife) {
  goToEmptyField();
  const Ref<NPCCharacter> boar = put("NPCS/WILD", 40), helper = put("NPCS/SKL_FB", 10);
  player().HealthPoint = 20;
  player().Inventory->LifeSteal = 0.5f;
  DamagePackage hit;
  hit.CanLifeSteal = true;
  hit.Damage = 10;
  hit.Attacker = helper;
  boar->ApplyDamage(hit);
  EXPECT_EQ(player().HealthPoint, 20);
  hit.Attacker = player();
  boar->ApplyDamage(hit);
  EXPECT_EQ(player().HealthPoint, 25);
}
