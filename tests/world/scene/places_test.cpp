#include <map>
#include <set>

#include "characters/player/player_character.h"
#include "core/sound/audio_manager.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "engine/drawing/camera.h"
#include "engine/physics/physics.h"
#include "game_test.h"
#include "items/pickups/item_drop.h"
#include "npcs/character/npc_character.h"
#include "persistence/game/character_manager.h"
#include "world/interaction/gate_board.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/teleport_on_press.h"
#include "world/interaction/teleporter.h"

// The places of the game as their own data makes them.
class PlacesTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    openGame(false);
    Quorvel.IsPlaying = true;
  }
  Ref<PlayerCharacter> visit(const std::string& scene) {
    EXPECT_TRUE(Scenes::Load(scene));
    frames(180);  // until the player has been set down
    return Quorvel.playerManager->Player;
  }
  Ref<PlayerCharacter> arrive(const std::string& scene, const std::string& doorKey) {
    Quorvel.playerManager->Teleport(scene, 0, doorKey);
    for (int i = 0; i < 5000 && Quorvel.playerManager->IsTravelling(); ++i) unharmedFrame();
    for (int i = 0; i < 240; ++i) unharmedFrame();
    return Quorvel.Player();
  }
  // Some places greet a newcomer roughly, and whoever dies in one stays dead in all that follow.
  static void unharmedFrame() {
    if (Quorvel.Player()) Quorvel.Player()->Immortal = true;
    Frame::Run(false);
  }
  static bool isGroundBelow(Vec3 feet, float ahead, float depth) {
    return Physics::Ray({feet.x + ahead, feet.y + 0.5f}, {0, -1}, depth, kGround).has_value();
  }
  // To where it can go no further, jumping at steps and gaps, with nobody in the way.
  static void cross(PlayerCharacter& player, float direction) {
    float best = player.object().Position().x;
    for (int still = 0; still < 120; ++still) {
      for (const Ref<NPCCharacter>& somebody : Find::All<NPCCharacter>()) somebody->object().Hide();
      for (const Ref<Teleporter>& shortCut : Find::All<Teleporter>()) shortCut->object().Hide();
      player.Status.Energy = player.Status.EnergyMax;
      player.Move({direction, 0});
      if (still == 20 || !isGroundBelow(player.object().Position(), direction * 0.2f, 3)) player.Jump();
      unharmedFrame();
      const float x = player.object().Position().x;
      if ((x - best) * direction > 0.01f) {
        best = x;
        still = 0;
      }
    }
    player.StopMove();
    for (int i = 0; i < 600 && !isGroundBelow(player.object().Position(), 0, 1); ++i) unharmedFrame();
  }
};

TEST_F(PlacesTest, EveryPlaceIsEnteredAtEachDoorAndCrossed) {
  ASSERT_TRUE(Quorvel.character->RegisterPlayer("ANN", "1,1,1", "Ann", 0));
  Quorvel.character->SelectPlayer("ANN");
  visit("myhouse");
  frames(300);
  for (const std::string& scene : Scenes::List()) {
    SCOPED_TRACE(scene);
    Log::Clear();
    std::multimap<std::string, float> doors;
    Scenes::Inspect(scene, [&](const Object& top) {
      for (const Ref<TeleportOnPress>& door : top.GetAllBelow<TeleportOnPress>())
        doors.emplace(door->EnterSceneKey, door->object().Position().x);
    });
    if (doors.empty()) continue;

    Ref<PlayerCharacter> player;
    for (auto door = doors.begin(); door != doors.end(); door = doors.upper_bound(door->first)) {
      ASSERT_TRUE(player = arrive(scene, door->first));
      ASSERT_TRUE(player->IsAlive);
      EXPECT_NEAR(player->object().Position().x, door->second, 1) << door->first;
      EXPECT_TRUE(isGroundBelow(player->object().Position(), 0, 1)) << door->first;
    }

    std::vector<float> ends;
    for (const Ref<Object>& end : Find::Tagged("Blocker"))
      if (end->Name() == "End") ends.push_back(end->Position().x);
    ASSERT_GE(ends.size(), 2u);
    const auto [left, right] = std::ranges::minmax(ends);
    for (const auto& [direction, end] : {std::pair{-1.0f, left}, {1.0f, right}}) {
      cross(*player, direction);
      EXPECT_NEAR(player->object().Position().x, end, 1.2f);
      EXPECT_TRUE(isGroundBelow(player->object().Position(), 0, 1));
    }
    if (!Find::Named("Ring") && scene != "race") {  // those two are meant to be crossed one way
      cross(*player, -1);
      EXPECT_NEAR(player->object().Position().x, left, 1.2f);
    }
    EXPECT_EQ(Log::Count(Log::Level::Error), 0);
  }
}

TEST_F(PlacesTest, EveryPlaceHasSongsThatExistAndEachSongIsItsOwn) {
  frames(2);
  const std::vector<std::string>& songs = Quorvel.BGMusic->MusicName;
  EXPECT_EQ(std::set(songs.begin(), songs.end()).size(), songs.size());
  for (const std::string& song : songs) EXPECT_TRUE(Sound::Load("BGM/" + song)) << song;
  for (const std::string& scene : Scenes::List())
    Scenes::Inspect(scene, [&](const Object& top) {
      for (const Ref<LevelConfig>& place : top.GetAllBelow<LevelConfig>()) {
        EXPECT_GT(place->BGMIndex, 0) << scene;
        EXPECT_LT(std::max(place->BGMIndex, place->BGMNightIndex), std::ssize(songs)) << scene;
      }
    });
}

TEST_F(PlacesTest, WhatLiesInAPlaceLiesThereOnce) {
  ASSERT_TRUE(Quorvel.character && Quorvel.character->RegisterPlayer("ANN", "1,1,1", "Ann", 0));
  Quorvel.character->SelectPlayer("ANN");
  auto drops = [] { return Find::All<ItemDrop>(); };
  visit("home");
  frames(300);
  const size_t found = drops().size();
  ASSERT_GT(found, 2u);
  drops().front()->object().Destroy();  // as if it had been taken
  Quorvel.playerManager->SaveGame();
  frames(300);
  visit("ricefield");
  visit("home");
  frames(300);
  EXPECT_EQ(drops().size(), found - 1);
}

// One harvests with quick taps, and a gate among the crops would be tapped as well.
TEST_F(PlacesTest, GatesNameTheirPlacesAndStandClearOfTheGarden) {
  visit("home");
  std::set<std::string> names;
  for (const Ref<GateBoard>& board : Find::All<GateBoard>()) names.insert(board->Words->Text);
  EXPECT_EQ(names, (std::set<std::string>{"ทุ่งนาหลังบ้าน", "ป่าชายทุ่ง", "บ้านลมโชย"}));
  for (const Ref<InteractiveTrigger>& thing : Find::All<InteractiveTrigger>()) {
    const float x = thing->object().Position().x;
    const bool isForCrops = !thing->RequiredCarry.empty();  // water, and the pond's fish
    EXPECT_TRUE(isForCrops || x < 19 || x > 30) << thing->object().Name() << " at " << x;
  }
}

// Frames come oftener than steps of physics; nobody may see that.
TEST_F(PlacesTest, TheWorldGlidesEvenlyPastAWalker) {
  const Ref<PlayerCharacter> player = visit("home");
  ASSERT_TRUE(player);
  std::vector<float> places;
  for (int i = 0; i < 150; ++i) {
    player->Move({1, 0});
    Frame::Run(false);
    places.push_back(Camera::Main()->object().Position().x);
  }
  for (size_t i = 102; i < places.size(); ++i)
    EXPECT_NEAR(places[i] - places[i - 1], places[i - 1] - places[i - 2], 0.003f);
}
