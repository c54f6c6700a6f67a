#include "persistence/game/object_savers.h"

#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "game_test.h"
#include "npcs/character/npc_character.h"
#include "persistence/spare/savers.h"
#include "world/events/spawner.h"

class TestSpawner : public Spawner {};
DESCRIBE(TestSpawner, Spawner) {}
class TestNPC : public NPCCharacter {  // stands still
 public:
  void created() override {}
  void started() override {}
  void frame() override {}
  void physicsStep() override {}
  void lateFrame() override {}
  void disabled() override {}
};
DESCRIBE(TestNPC, NPCCharacter) {}

class SaversTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    manager(Quorvel.playerManager)->PlayerUID = "6A1F0000-1-2";
  }
};

TEST_F(SaversTest, SpawnersRememberTheirOwnLosses) {
  struct Place {
    Ref<Spawner> spawner;
    Ref<SaveSpawning> saver;
  };
  auto open = [&](const std::string& name) {
    Ref<Object> object = Object::Make(name);
    object->Hide();
    Place place{object->Add<TestSpawner>(), object->Add<SaveSpawning>()};
    place.spawner->SpawnCountMax = 5;
    place.saver->SpawningPoint = place.spawner;
    for (int i = 0; i < 3; i++) place.saver->Characters.push_back(Object::Make("Pig")->Add<TestNPC>());
    object->Show();
    return place;
  };
  Place cave = open("Cave");
  cave.spawner->KilledCount = 2;
  cave.saver->Characters[0]->object().Destroy();
  frames(1);
  for (int i = 0; i < 3; i++) {  // losses count once, however often it is switched
    cave.saver->object().Hide();
    cave.saver->object().Show();
  }
  EXPECT_EQ(cave.spawner->SpawnCountMax, 3);
  cave.saver->object().Hide();

  Place again = open("Cave"), other = open("Wood");
  frames(1);
  EXPECT_FALSE(again.saver->Characters[0]);
  EXPECT_TRUE(again.saver->Characters[1]);
  EXPECT_EQ(again.spawner->KilledCount, 2);
  EXPECT_TRUE(other.saver->Characters[0]);
  EXPECT_EQ(other.spawner->SpawnCountMax, 5);

  again.spawner->KilledCount = 7;
  again.saver->object().Hide();
  again.saver->object().Show();
  EXPECT_EQ(again.spawner->SpawnCountMax, 0);
  EXPECT_FALSE(again.spawner->IsEnabled());
}

TEST_F(SaversTest, NothingIsSavedBeforeItWasRestored) {
  SaveTool::SetString("BOSS6A1F0000-1-2", "12.5");
  SaveTool::SetFloat("feeder", 3.5f);
  Ref<NPCCharacter> boss = thing<TestNPC>();
  Ref<SaveHP> health = boss->object().Add<SaveHP>();
  health->Suffix = "BOSS";
  health->NPC = boss;
  health->ApplyOnSaveGame();
  frames(1);
  EXPECT_EQ(boss->HealthPoint, 12.5f);
  boss->HealthPoint = 7;

  Ref<ValueSaveObject> feeder = thing<ValueSaveObject>();
  feeder->Key = "feeder";
  feeder->SaveValue();
  feeder->LoadValue();
  EXPECT_EQ(feeder->Value, 3.5f);
  feeder->Value = 2;
  feeder->SaveValue();
  EXPECT_EQ(SaveTool::GetFloat("feeder"), 2);

  Ref<NeedSaveObject> caller = thing<NeedSaveObject>();
  caller->ObjectForSave = {{boss->object(), "ApplyOnSaveGame"}, {boss->object(), "NoSuchMethod"}, {}};
  caller->ApplyOnSaveGame();
  EXPECT_EQ(SaveTool::GetString("BOSS6A1F0000-1-2"), "7");
}
