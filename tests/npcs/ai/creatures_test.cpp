#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "items/definitions/item_data.h"
#include "items/pickups/drop_on_dead.h"
#include "items/pickups/item_drop.h"
#include "npcs/ai/bosses.h"
#include "outing_test.h"
#include "quests/log/player_quests_manager.h"
#include "world/events/spawner.h"
#include "world/resources/consume_object.h"

using CreaturesTest = OutingTest;

TEST_F(CreaturesTest, EveryCreatureStandsFightsAndPaysOnce) {
  goToEmptyField();
  std::vector<std::string> paths{"Creatures/AngryGoat", "Creatures/HeardGoat", "Creatures/Boxer", "Creatures/Champion"};
  for (const std::string& path : Templates::Paths("NPCS"))
    if (Templates::Load(path)->HasTag("Enemy") && path != "NPCS/ABBOSS") paths.push_back(path);
  paths.push_back("NPCS/ABBOSS");  // his end calms the elephants
  ASSERT_GT(paths.size(), 30u);
  Log::Clear();

  for (const std::string& path : paths) {
    SCOPED_TRACE(path);
    standAt(24);
    player().Immortal = true;
    player().LastHit = {};
    const Ref<NPCCharacter> creature = put(path, 29);
    seconds(0.5f);
    EXPECT_NEAR(creature->object().Position().y, groundAt(xOf(*creature)).y, 0.5f);
    EXPECT_FALSE(creature->Name.empty() || creature->NameENG.empty() || !creature->Icon);

    strike(*creature, 1);
    EXPECT_TRUE(!creature->AI->CanFight || within(20, [&] { return player().LastHit == creature; }));

    const int kills = Quorvel.playerQuest->GetKillCount("", creature->NPCKey);
    const std::string key = creature->NPCKey;
    const float deaths = Quorvel.gameData->VarMilitary;
    kill(*creature);
    kill(*creature);
    seconds(0.1f);
    EXPECT_FALSE(creature);
    EXPECT_EQ(Quorvel.playerQuest->GetKillCount("", key), kills + 1);
    EXPECT_EQ(Quorvel.gameData->VarMilitary, deaths + 1);
    for (const Ref<ItemDrop>& loot : Find::All<ItemDrop>()) loot->object().Destroy();
  }
  EXPECT_EQ(Log::Count(Log::Level::Error), 0);
}

TEST_F(CreaturesTest, TheyNoticeCallFriendsAndGiveUp) {
  goToEmptyField();
  player().Immortal = true;
  const Ref<NPCCharacter> rat = put("NPCS/RAT", 26);
  seconds(3);
  EXPECT_FALSE(rat->AI->ChoosedEnemy);
  rat->object().Destroy();

  const Ref<NPCCharacter> thief = put("NPCS/THIEF", 28), lookout = put("NPCS/THIEF", 42);
  lookout->AI->DistanceHunt = 30;
  lookout->AI->AttackFirst = false;
  EXPECT_TRUE(within(20, [&] { return lookout->AI && lookout->AI->ChoosedEnemy == Quorvel.Player(); }));
  standAt(8);
  seconds(0.2f);
  EXPECT_FALSE(thief->AI->ChoosedEnemy);
}

TEST_F(CreaturesTest, TheFirstFoesLeaveANewcomerTimeToTurnRound) {
  struct {
    const char* foe;
    float time;
  } rows[] = {{"NPCS/RAT", 60}, {"NPCS/WILD", 5}};
  goToEmptyField();
  for (const auto& [foe, time] : rows) {
    player().HealthPoint = player().HealthPointMax;
    const Ref<NPCCharacter> pair[] = {put(foe, 23), put(foe, 25)};
    for (const Ref<NPCCharacter>& one : pair) strike(*one, 1);
    seconds(time);
    EXPECT_LT(player().HealthPoint, player().HealthPointMax - 5) << foe;
    EXPECT_GT(player().HealthPoint, player().HealthPointMax / 2) << foe;
    for (const Ref<NPCCharacter>& one : pair) one->object().Destroy();
  }
}

TEST_F(CreaturesTest, WhoWaitsForSomebodyWhereHeAppearsMeetsHim) {
  goToEmptyField();
  standAt(24);
  const Ref<Spawner> rock = Object::Copy(Templates::Load("Creatures/Once"), groundAt(24) + Vec3(0, 4))->Get<Spawner>();
  rock->Spawn = {Templates::Load("NPCS/RAT")};
  EXPECT_TRUE(within(4, [] { return !allOf("RAT").empty(); }));
}

TEST_F(CreaturesTest, StrollersKeepAroundTheirPost) {
  goToEmptyField();
  const Ref<NPCCharacter> rat = put("NPCS/RAT", 30);
  float left = 30, right = 30;
  for (int i = 0; i < 120; ++i) {
    seconds(0.5f);
    left = std::min(left, xOf(*rat));
    right = std::max(right, xOf(*rat));
  }
  EXPECT_GT(right - left, 3);
  EXPECT_GT(left, 23);
  EXPECT_LT(right, 37);
}

TEST_F(CreaturesTest, AHelpersKillIsThePlayersAndItsBodyIsCutUp) {
  goToEmptyField();
  player().Immortal = true;
  const Ref<NPCCharacter> helper = put("NPCS/SKL_B_FA", 25), boar = put("NPCS/WILD", 28);
  helper->Get<AIController>()->CanGore = helper->Get<AIController>()->CanGoreDirectly = true;
  boar->Get<DropOnDead>()->IsWontDrop();
  const int level = player().Status.Level;
  const float experience = player().Status.EXP;
  ASSERT_TRUE(within(20, [&] { return !boar; }));
  EXPECT_TRUE(player().Status.Level > level || player().Status.EXP > experience);

  const Ref<ConsumeObject> body = Find::First<ConsumeObject>();
  EXPECT_TRUE(body && within(10, [&] { return !body; }));
  EXPECT_GT(Quorvel.gameData->VarHunt, 0);
}

TEST_F(CreaturesTest, AnAnimalOfTheFarmDoesNotEatTheGameBesideIt) {
  goToEmptyField();
  kill(*put("NPCS/WILD", 26));
  seconds(0.5f);
  const Ref<ConsumeObject> body = Find::First<ConsumeObject>();
  put("NPCS/CHICK", xOf(*body));
  seconds(20);
  EXPECT_TRUE(body);
}

TEST_F(CreaturesTest, ThePlayersFightersPassTheDoorOfAWildPlace) {
  goToEmptyField();
  const Ref<NPCCharacter> fighter = put("NPCS/SKL_B_FA", 30), rat = put("NPCS/RAT", 30);
  Object::Copy(Templates::Load("Creatures/Threshold"), groundAt(30));
  seconds(0.5f);
  EXPECT_TRUE(fighter && !rat);
}

TEST_F(CreaturesTest, NobodyAimsAtAThicketThatIsCut) {
  goToEmptyField();
  player().FlipDirectly(1);
  const Ref<DamageManager> thicket = Object::Copy(Templates::Load("World/Thicket"), groundAt(28))->Get<DamageManager>();
  seconds(0.5f);
  const auto aim = [] { return player().FindCloserFrontTarget(player().object().Position() + Vec3(0, 1), true, 50); };
  EXPECT_EQ(aim(), thicket);
  kill(*thicket);
  seconds(0.5f);
  EXPECT_FALSE(aim());
}

TEST_F(CreaturesTest, OneHitPushesEachTargetAlike) {
  goToEmptyField();
  DamagePackage hit;
  hit.Damage = 0.4f;
  hit.Force = {2, 0};
  const Ref<NPCCharacter> boar = put("NPCS/WILD", 30);
  boar->HitForceMult = 3;
  boar->ApplyDamage(hit);
  EXPECT_EQ(hit.Force, Vec3(2, 0));
  EXPECT_EQ(boar->HealthPoint, boar->HealthPointMax - 1);
}

TEST_F(CreaturesTest, LootRowsAreExactOrOnceInALife) {
  goToEmptyField();
  const Ref<ItemData> bone = Templates::Load<ItemData>("Items/BONE");
  const size_t before = Find::All<ItemDrop>().size();
  const Ref<DropOnDead> loot = thing<DropOnDead>();
  loot->ItemDrops = {{"", bone, 2, 2, 1, false}, {"", bone, 1, 2, 1, true}};
  loot->OnDead();
  loot->OnDead();
  const Ref<ConsumeObject> body = thing<ConsumeObject>();
  body->Items = {{"", bone, 2, 2, 1, false}};
  body->Havesting(player().object());
  body->Havesting(player().object());
  EXPECT_EQ(Find::All<ItemDrop>().size() - before, 3u + 2 + 2);
}

TEST_F(CreaturesTest, ASpawnerTestsItsLiveCapOnceAPassAndStopsAtItsTotal) {
  goToEmptyField();
  const Ref<Spawner> spawner = thing<Spawner>();
  spawner->object().SetPosition(Vec3(30, 4));
  spawner->Spawning();  // nothing to choose from
  spawner->Spawn = {Templates::Load("NPCS/RAT")};
  spawner->SpawnNum = 3;
  spawner->MaxSpawn = 4;
  spawner->SpawnCountMax = 7;
  for (int pass = 0; pass < 3; ++pass) spawner->Spawning();
  EXPECT_EQ(allOf("RAT").size(), 6u);
  for (const Ref<NPCCharacter>& rat : allOf("RAT")) kill(*rat);
  seconds(8);
  EXPECT_EQ(allOf("RAT").size(), 1u);
  EXPECT_EQ(spawner->KilledCount, 6);
}

TEST_F(CreaturesTest, ABossKeepsHisWoundsAndStaysDead) {
  const struct {
    const char *key, *scene, *door;
  } bosses[] = {
      {"AEWWY", "swamp", "deepwood_swamp"}, {"COVITBOSS", "cave", "deepwood_cave"}, {"ABBOSS", "boss", "island_boss"}};
  for (const auto& [key, scene, door] : bosses) {
    SCOPED_TRACE(key);
    auto visit = [&, key = key, scene = scene, door = door] {
      travel("myhouse", "myhouse_home");
      travel(scene, door);
      player().Immortal = true;
      within(4, [&] { return !allOf(key).empty(); });
      return allOf(key);
    };
    auto met = visit();
    ASSERT_EQ(met.size(), 1u);
    seconds(1);
    met[0]->HealthPoint = 1234;
    met = visit();
    ASSERT_EQ(met.size(), 1u);
    EXPECT_EQ(met[0]->HealthPoint, 1234);
    kill(*met[0]);
    EXPECT_TRUE(visit().empty());
  }
  EXPECT_TRUE(Quorvel.playerManager->IsEvented("COUGHCURED"));
  EXPECT_TRUE(Quorvel.playerManager->IsEvented("BOSSKILLED"));

  for (const size_t onHold : {3u, 2u}) {  // nobody else is left of the troopers, and who falls stays away
    travel("island", "island_boss");
    ASSERT_TRUE(within(4, [&] { return allOf("ALIEN").size() == onHold; }));
    kill(*allOf("ALIEN").front());
    seconds(2);
    Quorvel.playerManager->SaveGame();  // the game may be ended there, too
    seconds(0.1f);
    EXPECT_EQ(SaveTool::GetInt(Quorvel.PlayerUID() + "_SAVE_SPAWNER_island_OnHold"), 4 - static_cast<int>(onHold));
    travel("myhouse", "myhouse_home");
  }
  goToEmptyField();
  const Ref<NPCCharacter> elephant = put("NPCS/ELP", 27);
  seconds(3);
  EXPECT_FALSE(elephant->AI->ChoosedEnemy);
}

TEST_F(CreaturesTest, TheChiefsArmourGivesHalfBack) {
  goToEmptyField();
  const Ref<NPCCharacter> chief = put("NPCS/ABBOSS", 40);
  const Ref<AlienBigBoss> armour = chief->Get<AlienBigBoss>();
  const float whole = player().HealthPoint;
  armour->attackBack = false;
  strike(*chief, 40);
  EXPECT_EQ(player().HealthPoint, whole);
  armour->attackBack = true;
  strike(*chief, 40);
  const float left = player().HealthPoint;
  EXPECT_LT(left, whole - 5);
  EXPECT_GE(left, whole - 20);
  strike(*chief, 40);  // of each blow
  EXPECT_LT(player().HealthPoint, left - 5);
}

TEST_F(CreaturesTest, NobodySlidesDownASlope) {
  travel("race", "JOE");
  const Ref<NPCCharacter> doll = put("NPCS/STING", 29), scorpion = put("NPCS/SCORP", 25);
  doll->Get<AIController>()->IsStayed = scorpion->Get<AIController>()->IsStayed = true;
  ASSERT_LT(Facade::GetGroundTouchNormal({29, 5}).y, 0.95f);
  seconds(1);
  const float dollAt = xOf(*doll), scorpionAt = xOf(*scorpion);
  seconds(10);
  EXPECT_NEAR(xOf(*doll), dollAt, 0.05f);
  EXPECT_NEAR(xOf(*scorpion), scorpionAt, 0.05f);
}
