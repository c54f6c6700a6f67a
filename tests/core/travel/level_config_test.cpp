#include "core/travel/level_config.h"

#include "characters/player/player_character.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "game_test.h"
#include "items/inventory/character_inventory.h"
#include "npcs/character/npc_character.h"

class LevelConfigTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    manager(Quorvel.playerManager);
    manager(Quorvel.sceneLoader);
    Quorvel.Restoring = RestoreStep::None;
  }
  Ref<NPCCharacter> npc(const char* key) {
    Ref<NPCCharacter> one = thing<NPCCharacter>(key);
    one->NPCKey = key;
    return one;
  }
};

TEST_F(LevelConfigTest, HurtsWhoIsNotProtected) {
  Ref<PlayerCharacter> player = thing<PlayerCharacter>("Player");
  player->Inventory = player->object().Need<CharacterInventory>();
  player->HealthPoint = player->HealthPointMax = 100;
  player->SetEnabled(false);  // only the scene is at work
  Quorvel.playerManager->Player = player;
  Ref<LevelConfig> scene = thing<LevelConfig>();
  scene->NeedDataEffect = 4;
  frames(60 * 3 + 30);
  EXPECT_EQ(player->HealthPoint, 100);  // a while to leave again
  frames(60);
  EXPECT_NEAR(player->HealthPoint, 83, 5);
}

TEST_F(LevelConfigTest, KeepsOneOfEachWhoLivesHere) {
  Ref<LevelConfig> scene = thing<LevelConfig>();
  scene->NPCS = {"FAT", "TID"};
  Ref<NPCCharacter> fat = npc("FAT"), tid = npc("TID"), again = npc("FAT"), guest = npc("JAY"), other = npc("JAY");
  frames(70);
  EXPECT_TRUE(fat && tid && guest && other);
  EXPECT_FALSE(again);
}

TEST_F(LevelConfigTest, ShowsOneVariantAtATime) {
  Ref<LevelConfig> scene = thing<LevelConfig>();
  scene->LevelElements = {{.LevelObject = Object::Make("Low")},
                          {.LevelObject = Object::Make("High"), .MinionDropLimited = 5}};
  scene->SetupLevel(1);
  EXPECT_FALSE(scene->LevelElements[0].LevelObject->IsShown());
  EXPECT_TRUE(scene->LevelElements[1].LevelObject->IsShown());
  EXPECT_EQ(scene->MinionDropLimited, 5);
  scene->SetupLevel(2);  // there is none
  EXPECT_TRUE(scene->LevelElements[1].LevelObject->IsShown());
}
