#include "core/clock/game_world.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "engine/ui/controls.h"
#include "items/pickups/item_drop.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/people_test.h"
#include "npcs/registry/npc_savers.h"
#include "npcs/screens/gui_npc_follower_list.h"
#include "npcs/screens/npc_details.h"
#include "world/farming/peting_object.h"

class AnimalLifeTest : public PeopleTest {
 protected:
  void SetUp() override {
    PeopleTest::SetUp();
    travel("home", "myhouse_home");
    Quorvel.AutoPicking = false;
  }
  Ref<NPCCharacter> keep(const std::string& key) {
    const Ref<NPCCharacter> animal = buy(key);
    GUINPCFollower::LeaveHere(*animal);
    return animal;
  }
  static int lying(std::string_view key) {
    int pieces = 0;
    for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>()) pieces += drop->Item && drop->Item->ItemKey == key;
    return pieces;
  }
  static void seconds(int count) {
    for (int i = 0; i < count; ++i) people().UpdateAllNPC(1);
  }
};

TEST_F(AnimalLifeTest, HungerStopsGrowthUntilTenMealsFromTheTrough) {
  Quorvel.SceneConfig->FoodsTag.clear();
  NPCFollower& chick = *keep("KIDCHICK")->Record();
  seconds(201);
  ASSERT_TRUE(chick.IsHungry);
  EXPECT_FALSE(chick.IsSpawned) << "the young give nothing yet";
  const float grown = chick.NewAgeTime;
  people().UpdateAllNPC(500);
  EXPECT_EQ(chick.NewAgeTime, grown);

  const Ref<PetingObject> empty = thing<PetingObject>(), trough = thing<PetingObject>();
  for (const auto& each : {empty, trough}) each->FoodItems.emplace_back().FoodTag = "RICESEED2";
  trough->FoodHas = trough->FoodHasMax = 10;
  seconds(9);
  EXPECT_TRUE(chick.IsHungry);
  seconds(1);
  EXPECT_FALSE(chick.IsHungry);
  frames(220);
  EXPECT_LT(trough->FoodHas, 10);
}

TEST_F(AnimalLifeTest, ChicksGrowOneAtATimeAndNobodyLosesTheNight) {
  const std::string first = keep("KIDCHICK")->UID;
  keep("KIDCHICK");
  const std::string cow = keep("COW")->UID;
  people().UpdateAllNPC(1800);
  EXPECT_EQ(people().FindFollowNPCByUID(first)->NPCKey, "CHICK");
  EXPECT_EQ(people().FindFollowNPCByUID(first)->SceneStay, "home");
  EXPECT_FALSE(people().FindFollowNPCByUID(first)->NpcCharacter->AI->Leader);
  EXPECT_GE(people().FindFollowNPCByUID(cow)->SpawnResTime, 1800);
  frames(1);
  EXPECT_EQ(count("KIDCHICK"), 1);
  seconds(12);
  frames(1);
  EXPECT_EQ(count("CHICK"), 2);
  EXPECT_EQ(people().FollowerList.size(), 3u);
}

TEST_F(AnimalLifeTest, AHenLaysByHerselfAndAPigGivesAllBeforeItIsGone) {
  Quorvel.SceneConfig->FoodsTag.push_back("PIGFEED");
  keep("CHICK");
  const Ref<NPCCharacter> pig = keep("FPIG");
  people().UpdateAllNPC(1800);
  seconds(13);
  ASSERT_TRUE(pig->Spawned);
  pig->Havest();
  frames(300);
  EXPECT_EQ(lying("EGG"), 3);
  EXPECT_EQ(lying("PORK"), 20);
  EXPECT_FALSE(pig);
  EXPECT_FALSE(people().IsInFollowing("FPIG"));
}

TEST_F(AnimalLifeTest, RainMakesSickUntilItIsCured) {
  const Ref<NPCCharacter> cow = keep("COW");
  Quorvel.world->IsRaining = true;
  seconds(2);
  const float milk = cow->Record()->SpawnResTime;
  seconds(50);
  EXPECT_GT(cow->IsSicked, 0);
  EXPECT_EQ(cow->Record()->SpawnResTime, milk);
  cow->Heal();
  seconds(5);
  EXPECT_EQ(cow->Record()->SpawnResTime, milk + 5);
}

TEST_F(AnimalLifeTest, NameAndGrowthOutlastAJourney) {
  const Ref<NPCCharacter> chick = keep("KIDCHICK");
  const std::string uid = chick->UID;
  keep("KIDCHICK");
  chick->Get<SaveNPCName>()->SetName();
  Quorvel.HUD->SetNamePanel->InputName->Set("Salt, & co");
  Quorvel.HUD->SetNamePanel->Ok();
  EXPECT_EQ(chick->NameENG, "Salt, & co");
  travel("village", "home_village");
  EXPECT_EQ(count("KIDCHICK"), 0);
  people().UpdateAllNPC(1800);
  travel("home", "home_village");
  frames(180);
  EXPECT_EQ(count("CHICK"), 2);
  EXPECT_EQ(count("KIDCHICK"), 0);
  EXPECT_EQ(NPCManager::FindSceneNPCbyNPCUID(uid)->NameENG, "Salt, & co");
  EXPECT_EQ(people().FollowerList.back().NpcCharacter->NameENG, "Hen");
}

TEST_F(AnimalLifeTest, DamagedRecordsCostNoOthers) {
  SaveTool::SetString("FollowerNPC_" + Quorvel.PlayerUID(),
                      ",,&A,NOBODY,Following&B,COW,Following,,Daisy,-9223372036854775808&B,COW,home&junk");
  people().LoadNPCs();
  people().LoadNPCToScene(false);
  frames(120);
  EXPECT_EQ(count("COW"), 1);
}

TEST_F(AnimalLifeTest, EachHenhouseKeepsItsOwnHens) {
  buy("CHICK");
  travel("chickfarm", "FIRST");
  Quorvel.HUD->NPCLists->GUIFollwer.at(0)->Release();
  for (const auto& [henhouse, hens] : {std::pair{"SECOND", 0}, {"FIRST", 1}}) {
    travel("home", "myhouse_home");
    travel("chickfarm", henhouse);
    EXPECT_EQ(count("CHICK"), hens) << henhouse;
  }
}
