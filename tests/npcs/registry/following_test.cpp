#include <set>

#include "core/clock/game_world.h"
#include "core/ext/record.h"
#include "core/travel/scene_loader.h"
#include "engine/ui/graphics.h"
#include "items/pickups/item_drop.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_belongings.h"
#include "npcs/character/npc_traits.h"
#include "npcs/people_test.h"
#include "npcs/registry/npc_minion.h"
#include "npcs/registry/npc_savers.h"
#include "npcs/screens/gui_npc_follower_list.h"
#include "npcs/screens/npc_details.h"
#include "persistence/game_save.h"
#include "world/interaction/teleport_on_press.h"

class FollowingTest : public PeopleTest {
 protected:
  void askAlong(std::string_view key) {
    figure(key)->Get<NPCMinion>()->FollowMe();
    frames(2);
  }
  static const std::vector<Ref<GUINPCFollower>>& rows() { return Quorvel.HUD->NPCLists->GUIFollwer; }
  void sleep() {
    Quorvel.Player()->GetSleep();
    frames(150);
    Quorvel.Player()->WakeUp();
  }
};

TEST_F(FollowingTest, ACompanionComesThroughDoorsAndIsLeftAtHome) {
  travel("village", "home_village");
  askAlong("JAY");
  travel("market", "village_market");
  ASSERT_EQ(count("JAY"), 1);
  EXPECT_EQ(figure("JAY")->AI->Leader, &Quorvel.Player()->object());
  ASSERT_EQ(rows().size(), 1u);
  rows()[0]->Release();
  EXPECT_TRUE(people().IsFollowing("JAY")) << "the market has no room";

  setHour(22);
  travel("village", "village_market");
  ASSERT_EQ(count("JAY"), 1) << "not also at her stall, which is closed";
  rows()[0]->Release();
  frames(2);
  EXPECT_TRUE(people().FollowerList.empty());
  EXPECT_FALSE(figure("JAY")->AI->Leader);
  EXPECT_TRUE(rows().empty());
}

TEST_F(FollowingTest, AboutACompanionNoHoursAreTold) {
  travel("village", "home_village");
  const auto tellsHours = [&] {
    Quorvel.HUD->GetNPCDetail(figure("JAY")->object());
    frames(1);
    return Quorvel.HUD->NPCdetail->Condition->Text.find("07:00") != std::string::npos;
  };
  EXPECT_TRUE(tellsHours());
  askAlong("JAY");
  EXPECT_FALSE(tellsHours());
}

TEST_F(FollowingTest, TheDogOfTheVillageGoesBackToHisPlaceAndABoughtOneStaysWhereItIsLeft) {
  travel("village", "home_village");
  askAlong("POKE");
  buy("POKE");
  ASSERT_EQ(people().GetFollowCount(), 2);
  for (const NPCFollower& record : std::vector(people().FollowerList)) record.NpcCharacter->Get<NPCMinion>()->Release();
  ASSERT_EQ(people().FollowerList.size(), 1u);
  EXPECT_NE(people().FollowerList[0].UID, NPCManager::FindNPCByKey("POKE")->UID);
  travel("home", "home_village");
  travel("village", "home_village");
  EXPECT_EQ(count("POKE"), 2);
}

TEST_F(FollowingTest, WhoIsBeatenIsFoundAtHome) {
  Quorvel.playerManager->SetEvented("WEDDED");
  travel("village", "home_village");
  for (const char* villager : {"JAY", "POKE"}) askAlong(villager);
  buy("POKE");
  const std::string dog = people().FollowerList.back().UID;
  buy("COW");
  for (const NPCFollower& record : std::vector(people().FollowerList)) record.NpcCharacter->Dead();
  travel("myhouse");
  ASSERT_EQ(people().FollowerList.size(), 2u);
  EXPECT_EQ(count("JAY") + count("POKE"), 2);
  EXPECT_EQ(figure("POKE")->UID, dog);
}

TEST_F(FollowingTest, TheEighthTakesThePlaceOfTheFirst) {
  for (const auto& [scene, firstStays] : {std::pair{"home", "home"}, {"market", "home"}, {"ricefield", "ricefield"}}) {
    people().FollowerList.clear();
    travel(scene);
    for (int i = 0; i < 8; ++i) buy("CHICK");
    EXPECT_EQ(people().GetFollowCount(), 7);
    people().FollowerList.back().NpcCharacter->Get<NPCMinion>()->FollowMe();
    EXPECT_EQ(people().GetFollowCount(), 7);
    EXPECT_EQ(people().FollowerList.front().SceneStay, firstStays);
    people().FollowerList.back().NpcCharacter->Get<NPCMinion>()->FollowMe();
    EXPECT_EQ(people().GetFollowCount(), 7) << "asking twice drops nobody";
  }
}

TEST_F(FollowingTest, AnUnwedBrideGoesHomeWhenThePlayerSleepsOrFalls) {
  travel("village", "home_village");
  askAlong("JAY");
  askAlong("POKE");
  travel("myhouse");
  sleep();
  EXPECT_EQ(count("JAY"), 0);
  EXPECT_EQ(count("POKE"), 1);

  travel("dock", "market_dock");
  askAlong("CHIN");
  people().NPCUnfollowing();
  frames(1);
  EXPECT_EQ(count("CHIN"), 0);
  EXPECT_EQ(people().GetFollowCount(), 1);
}

TEST_F(FollowingTest, BearKeepsAGunUntilItIsTakenBackAndEatsHisHoney) {
  travel("waterfall", "wood_waterfall");
  askAlong("BEAR");
  const float ownDamage = figure("BEAR")->Damage;
  const auto hand = [&](const std::string& key, float level) {
    const auto stack = std::make_shared<ItemCollector>(item(key), "", 0.0f, 1.0f, false);
    stack->Data = level;
    stack->Durability = 7;
    figure("BEAR")->Get<NPCSaveData>()->Received(stack);
    frames(2);
  };
  hand("PISTOL", 3);
  hand("HONEY", 0);
  sleep();
  EXPECT_FLOAT_EQ(figure("BEAR")->Damage, 1.3f * static_cast<float>(item("PISTOL")->Mod.Damage));

  const size_t drops = Find::All<ItemDrop>().size();
  figure("BEAR")->object().Send("Pop");  // meant for mounts
  EXPECT_EQ(Find::All<ItemDrop>().size(), drops);
  figure("BEAR")->Get<NPCSaveData>()->Pop();
  ASSERT_EQ(Find::All<ItemDrop>().size(), drops + 1);
  EXPECT_EQ(Record(Find::All<ItemDrop>().back()->AdditionData, '#').Float(2), 7) << "as worn as it was";
  sleep();
  EXPECT_EQ(figure("BEAR")->Damage, ownDamage);
}

TEST_F(FollowingTest, FollowersFindTheirFeetBehindEveryDoor) {
  buy("COW");
  travel("village", "home_village");
  askAlong("POKE");
  for (const std::string& scene : Scenes::List()) {
    if (!SceneLoader::IsPlace(scene)) continue;
    std::set<std::string> doors;
    Scenes::Inspect(scene, [&](const Object& top) {
      for (const Ref<TeleportOnPress>& door : top.GetAllBelow<TeleportOnPress>()) doors.insert(door->EnterSceneKey);
    });
    if (doors.empty()) doors.insert("");
    for (const std::string& door : doors) {
      travel(scene, door);
      if (Quorvel.Player()) Quorvel.Player()->Immortal = true;  // whoever falls loses them
      for (const NPCFollower& record : people().FollowerList)
        if (record.NpcCharacter) record.NpcCharacter->Immortal = true;
      frames(200);
      ASSERT_EQ(people().GetFollowCount(), 2) << scene;
      if (!Quorvel.Player()) continue;
      for (const NPCFollower& record : people().FollowerList) {
        if (!people().IsNPCStayInScene(record)) continue;
        EXPECT_TRUE(record.NpcCharacter) << record.NPCKey << " in " << scene << " at " << door;
        if (!record.NpcCharacter) continue;
        EXPECT_LT(Distance(record.NpcCharacter->object().Position(), Quorvel.Player()->object().Position()), 8)
            << record.NPCKey << " in " << scene << " at " << door;
      }
    }
  }
}

TEST_F(FollowingTest, WhatWasPaidForOrGivenIsSavedWithTheBag) {
  travel("village", "home_village");
  frames(240);
  buy("COW");
  figure("JAY")->SetRelationship(3);
  Quorvel.save->SaveProperty();
  people().LoadNPCs();
  Quorvel.save->loadPlayerRelationship();
  EXPECT_TRUE(people().IsFollowing("COW"));
  EXPECT_EQ(friends().GetRelationLevel("JAY"), 3);
}

TEST_F(FollowingTest, JayCooksInBothHousesAndShutsHerUmbrellaThere) {
  Quorvel.playerManager->SetEvented("WEDDED");
  travel("village", "home_village");
  askAlong("JAY");
  Quorvel.world->StartRain(1000, false);
  frames(2);
  EXPECT_TRUE(figure("JAY")->Get<Umbrella>()->UmbrellaObj->IsShown());
  for (const char* house : {"myhouse", "myhousebuild"}) {
    setHour(6);
    travel(house);
    frames(120);
    EXPECT_FALSE(figure("JAY")->Get<Umbrella>()->UmbrellaObj->IsShown()) << house;
    const Ref<CharacterInventory> chest = figure("JAY")->Get<NPCAddItem>()->otherChest;
    ASSERT_TRUE(chest) << house;
    const size_t dishes = chest->Items.size();
    EXPECT_GT(dishes, 0u) << house;
    travel("home");
    travel(house);
    EXPECT_EQ(figure("JAY")->Get<NPCAddItem>()->otherChest->Items.size(), dishes) << "one a day";
  }
}
