#include "characters/player_character.h"
#include "characters/sand_bag.h"
#include "core/level_config.h"
#include "core/player_manager.h"
#include "engine/drawing/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game_test.h"
#include "items/character_inventory.h"

// The player as the game's own data makes it, on a piece of ground: flat from -20 to 5, then a slope up to 12.
class PlayerTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    DataFiles::SetFolder(QUORVEL_ROOT "/data");
    TemplateStore::Get().Forget();
    Quorvel.IsPlayerLoaded = true;
    manager(Quorvel.playerManager)->SetEnabled(false);
    Quorvel.SceneConfig = root_->Add<LevelConfig>();
    Quorvel.SceneConfig->SetEnabled(false);

    Ref<Object> ground = Object::Make("Ground");
    ground->SetLayer(kGroundLayer);
    ground->Add<PolygonCollider>()->Points = {{-20, 0}, {5, 0}, {10, 2}, {20, 2}, {20, -3}, {-20, -3}};
    player = Object::Copy(Templates::Load("Characters/Player"), Vec3(0, 0.5f))->Get<PlayerCharacter>();
    Quorvel.playerManager->Player = player;
    frames(30);
  }
  void walk(float way, int count) {
    for (int i = 0; i < count; ++i) {
      player->Move({way, 0});
      frames(1);
    }
  }
  Vec3 place() const { return player->object().Position(); }
  Ref<PlayerCharacter> player;
};

TEST_F(PlayerTest, ItWalksJumpsAndStandsOnSlopes) {
  EXPECT_TRUE(player->IsGround);
  EXPECT_NEAR(place().y, 0, 0.05f);
  walk(1, 60);
  float pace = place().x;
  EXPECT_GT(pace, 2);
  EXPECT_LT(pace, 5);
  EXPECT_LT(player->object().Scale().x, 0);  // it looks where it goes

  player->Move({});
  player->Jump();
  float highest = 0;
  for (int i = 0; i < 60; ++i) {
    frames(1);
    highest = std::max(highest, place().y);
  }
  EXPECT_NEAR(highest, 2, 0.4f);
  EXPECT_TRUE(player->IsGround);

  walk(1, 120);
  player->Move({});
  float x = place().x, y = place().y;
  EXPECT_GT(y, 0.5f);
  frames(60);
  EXPECT_NEAR(place().x, x, 0.05f);
  EXPECT_NEAR(place().y, y, 0.05f);
}

TEST_F(PlayerTest, ABlowMeetsTheBagAndTrainsWhoDealtIt) {
  Object::Copy(Templates::Load("World/Sandbag"), Vec3(1, 0));
  walk(1, 5);
  player->Move({});
  float trained = player->Status.STRExp + player->Status.AGIExp;
  for (int i = 0; i < 180; ++i) {
    player->Attack();
    frames(1);
  }
  player->UnAttack();
  EXPECT_GT(player->Status.STRExp + player->Status.AGIExp, trained + 2);
  EXPECT_LT(player->Status.Energy, 100);
  frames(60);
  EXPECT_EQ(player->animator->StateTag(), "");
}
