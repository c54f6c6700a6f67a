#include "characters/player/player_character.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/root.h"
#include "engine/drawing/camera.h"
#include "engine/physics/physics.h"
#include "game_test.h"
#include "items/pickups/item_drop.h"
#include "persistence/game/character_manager.h"
#include "world/interaction/teleport_on_press.h"

// The places of the game as their own data makes them.
class PlacesTest : public GameTest, public testing::WithParamInterface<const char*> {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    DataFiles::SetFolder(ProjectRoot() + "/data");
    Object::Copy(Templates::Load("Game/Root"));
    Quorvel.IsPlaying = true;
  }
  Ref<PlayerCharacter> visit(const std::string& scene) {
    EXPECT_TRUE(Scenes::Load(scene));
    frames(180);  // until the player has been set down
    return Quorvel.playerManager->Player;
  }
  // To where it can go no further.
  static float walk(PlayerCharacter& player, float direction) {
    float best = player.object().Position().x;
    for (int still = 0; still < 90; ++still) {
      player.Move({direction, 0});
      Frame::Run(false);
      const float x = player.object().Position().x;
      if ((x - best) * direction > 0.01f) {
        best = x;
        still = 0;
      }
    }
    return best;
  }
};

TEST_P(PlacesTest, CanBeWalkedFromEndToEnd) {
  const Ref<PlayerCharacter> player = visit(GetParam());
  ASSERT_TRUE(player);
  std::vector<float> ends;
  for (const Ref<Object>& end : Find::Tagged("Blocker")) ends.push_back(end->Position().x);
  const auto [left, right] = std::ranges::minmax(ends);
  for (float direction : {-1.0f, 1.0f}) {
    const float end = walk(*player, direction);
    EXPECT_NEAR(end, direction < 0 ? left : right, 1.2f);
    const auto ground = Physics::Ray({end, player->object().Position().y + 0.5f}, {0, -1}, 1, kGround);
    EXPECT_TRUE(ground && ground->HitObject->HasTag("Terrain"));
  }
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

TEST_P(PlacesTest, DoorsLeadToDoorsWithTheSameKey) {
  struct Way {
    std::string from, to, key;
  };
  std::vector<Way> ways;
  visit(GetParam());
  for (const Ref<TeleportOnPress>& door : Find::All<TeleportOnPress>())
    if (Scenes::Exists(door->EnterScene)) ways.push_back({Scenes::Current(), door->EnterScene, door->EnterSceneKey});
  EXPECT_FALSE(ways.empty());
  for (const Way& way : ways) {
    visit(way.to);
    EXPECT_TRUE(std::ranges::any_of(Find::All<TeleportOnPress>(),
                                    [&](const auto& door) {
                                      return door->EnterSceneKey == way.key && door->EnterScene == way.from &&
                                             door->spawner;
                                    }))
        << way.from << " to " << way.to;
  }
}

INSTANTIATE_TEST_SUITE_P(Playable, PlacesTest, testing::Values("myhouse", "home", "ricefield"));
