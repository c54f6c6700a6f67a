#include "npcs/registry/npc_follower.h"

#include <gtest/gtest.h>

#include <limits>

TEST(NPCFollowerTest, TheStoredTextReadsBack) {
  const std::string text =
      "U1,COW,pigfarm,B7,แดง,4200,3,12.5,2,77,30,300,1,4,10,450,600,True,GRASS|PIGFEED|,9,5000,False,True,False,True,"
      "88";
  const NPCFollower cow = NPCFollower::FromText(text);
  EXPECT_EQ(cow.Name, "แดง");
  EXPECT_EQ(cow.GameTimeTmp, 4200);
  EXPECT_EQ(cow.SpawnResTime, 450);
  EXPECT_TRUE(cow.IsSpawned && cow.CanSpawnRes && cow.CanFarm && !cow.HasNext && !cow.CanAutoSpawnRes);
  EXPECT_EQ(cow.FoodAround, 88);
  EXPECT_EQ(cow.Text(), text);
}

TEST(NPCFollowerTest, ANameCannotShiftTheFields) {
  NPCFollower hen;
  hen.Name = "Salt, &\n|Pepper*";
  hen.CanFarm = true;
  hen.FoodAround = std::numeric_limits<float>::max();
  const NPCFollower read = NPCFollower::FromText(hen.Text());
  EXPECT_EQ(read.Name, "Salt Pepper");
  EXPECT_TRUE(read.CanFarm);
  EXPECT_GT(read.FoodAround, 1e8f) << "food without end stays so";
}

TEST(NPCFollowerTest, ShortOrBadFieldsReadAsNothing) {
  const NPCFollower read = NPCFollower::FromText("U1,COW,home,,Daisy,soon,1e99,inf");
  EXPECT_EQ(read.Name, "Daisy");
  EXPECT_EQ(read.GameTimeTmp, 0);
  EXPECT_EQ(read.AgeCount, 0);
  EXPECT_FALSE(read.CanFarm);
}
