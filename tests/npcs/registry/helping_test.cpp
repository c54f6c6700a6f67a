#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "items/pickups/item_drop.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/registry/npc_minion.h"
#include "npcs/registry/npc_savers.h"
#include "npcs/relationships/relationship_manager.h"
#include "outing_test.h"
#include "world/events/spawner.h"
#include "world/farming/plant.h"
#include "world/interaction/interactive_trigger.h"

// What companions do for the player, as their own data makes them.
class HelpingTest : public OutingTest {
 protected:
  void SetUp() override {
    OutingTest::SetUp();
    Quorvel.StopWaiting("loadingscene");
    player().Immortal = true;
  }
  static Ref<NPCCharacter> takeAlong(const std::string& key) {
    const Ref<NPCCharacter> friendly = put("NPCS/" + key, xOf(player()) - 1);
    friendly->SetRelationship(3);
    friendly->Get<NPCMinion>()->FollowMe();
    seconds(0.1f);
    return friendly;
  }
};

TEST_F(HelpingTest, FollowersCrossTheHillyLands) {
  for (const auto& [scene, door, far] : {std::tuple{"waterfall", "wood_waterfall", 49.0f},
                                         {"home", "myhouse_home", 76.0f},
                                         {"wood", "home_wood", 90.0f},
                                         {"hill", "wood_hill", 87.0f}}) {
    Quorvel.npcManger->FollowerList.clear();
    travel(scene, door);
    const std::vector<Ref<NPCCharacter>> party{takeAlong("JAY"), takeAlong("POKE"), takeAlong("COW")};
    for (const Ref<NPCCharacter>& one : party) one->Immortal = true;
    standAt(far);
    player().Immortal = true;
    for (const Ref<NPCCharacter>& one : party)
      EXPECT_TRUE(within(90, [&] { return std::abs(xOf(*one) - xOf(player())) < 6; }))
          << one->NPCKey << " in " << scene << " at " << xOf(*one);
  }
}

TEST_F(HelpingTest, EachFightsAndBearAlsoShoots) {
  goToEmptyField();
  for (const char* key : {"JAY", "CHIN", "POKE", "BEAR"}) {
    const Ref<NPCCharacter> helper = takeAlong(key), rat = put("NPCS/RAT", 26);
    EXPECT_TRUE(within(20, [&] { return !rat; })) << key;
    helper->object().Destroy();
  }
  const Ref<NPCCharacter> bear = takeAlong("BEAR");
  bear->Get<NPCSaveData>()->ApplyItem("PISTOL**0");
  const Ref<NPCCharacter> boar = put("NPCS/WILD", 27.5f);
  boar->AI->IsStop = true;
  EXPECT_TRUE(within(20, [&] { return !boar || boar->HealthPoint < boar->HealthPointMax; }));
  EXPECT_LT(xOf(*bear), 25);
}

TEST_F(HelpingTest, CreaturesStrikeCompanionsWhoCanStillBeSpokenTo) {
  goToEmptyField();
  const Ref<NPCCharacter> jay = takeAlong("JAY");
  EXPECT_TRUE(within(20, [&] { return bool(jay->object().GetBelow<InteractiveTrigger>()->ActiveTrigger); }));
  const Ref<NPCCharacter> boar = put("NPCS/WILD", xOf(*jay) + 1);
  EXPECT_TRUE(within(20, [&] { return jay->HealthPoint < jay->HealthPointMax; }));
  kill(*boar);
  jay->HealthPoint = 0;
  seconds(0.5f);
  EXPECT_FALSE(jay || Quorvel.npcManger->IsInFollowing("JAY"));
}

TEST_F(HelpingTest, LedCattleKeepUp) {
  for (const char* key : {"COW", "BUFFALO"}) {
    goToEmptyField();
    const Ref<NPCCharacter> led = takeAlong(key);
    within(5, [] {
      player().Move({1, 0});
      return false;
    });
    EXPECT_TRUE(within(3, [&] { return std::abs(xOf(player()) - xOf(*led)) < 4; })) << key;
  }
}

TEST_F(HelpingTest, JayHarvestsChinPicksGreanHealsAndPokeFetches) {
  travel("woodpalm", "PLM");
  for (const Ref<Spawner>& spawner : Find::All<Spawner>()) spawner->object().Destroy();
  for (const Ref<NPCCharacter>& monkey : allOf("MONKEY")) monkey->object().Destroy();  // else he may fight on and on
  const Ref<Plant> palm = Find::First<Plant>();
  standAt(xOf(*palm) + 2);
  const auto fruit = palm->FruitCount;
  Quorvel.itemManager->DropItem(palm->Fruit->ItemKey, 10000, groundAt(xOf(player())), false, true, 60, "");
  takeAlong("JAY");
  EXPECT_FALSE(within(20, [&] { return palm->FruitCount < fruit; })) << "nobody can carry more";
  for (const Ref<ItemDrop>& heap : Find::All<ItemDrop>()) heap->object().Destroy();
  EXPECT_TRUE(within(20, [&] { return palm->FruitCount < fruit; }));

  Quorvel.npcManger->FollowerList.clear();
  travel("wood", "home_wood");
  Quorvel.AutoPicking = true;
  standAt(10);  // by the wild fruit
  takeAlong("CHIN");
  EXPECT_TRUE(within(20, [] { return player().Inventory->IsHasItem("WILDFRUIT"); }));

  Quorvel.npcManger->FollowerList.clear();
  goToEmptyField();
  takeAlong("GREAN");
  player().HealthPoint = 10;
  EXPECT_TRUE(within(15, [] { return player().HealthPoint > player().HealthPointMax * 0.9f; }));

  const Ref<NPCCharacter> dog = takeAlong("POKE");
  dog->object().SetPosition(groundAt(27));
  Quorvel.itemManager->DropItem("BONE", 1, groundAt(29), false, true, 60, "");
  EXPECT_TRUE(within(10, [] { return player().Inventory->IsHasItem("BONE"); }));
}
