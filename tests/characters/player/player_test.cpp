#include "characters/player/player_character.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/root.h"
#include "engine/input/inject.h"
#include "engine/input/input.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game_test.h"
#include "hud/panels/hud_window.h"
#include "hud/player_hud.h"
#include "world/scene/ground_run.h"

// The player as the game's own data makes it, on a piece of ground: flat with a step at -10, then a slope from 5 to 9,
// and a wall at 12.
class PlayerTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    DataFiles::SetFolder(ProjectRoot() + "/data");
    Quorvel.Restoring = RestoreStep::None;
    manager(Quorvel.playerManager)->SetEnabled(false);
    Quorvel.SceneConfig = root_->Add<LevelConfig>();
    Quorvel.SceneConfig->SetEnabled(false);

    Ref<Object> ground = Object::Make("Ground");
    ground->SetLayer(kGroundLayer);
    ground->Add<PolygonCollider>()->Points = {{-20, 0.25f}, {-10, 0.25f}, {-10, 0}, {5, 0},   {9, 4},
                                              {12, 4},      {12, 9},      {14, 9},  {14, -3}, {-20, -3}};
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
  static Ref<GroundRun> groundRun(const std::string& shape) {  // from 20 on
    const Ref<Object> run = Object::Make("Run");
    run->Hide();
    run->SetPosition(Vec3(20, 0));
    const Ref<GroundRun> ground = run->Add<GroundRun>();
    ground->Shape = shape;
    run->Show();
    return ground;
  }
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

  while (place().x < 7) walk(1, 1);
  player->Move({});
  Vec3 onSlope = place();
  frames(60);
  EXPECT_LT(Distance(place(), onSlope), 0.1f);
}

TEST_F(PlayerTest, HoppingUphillGetsOn) {
  for (int i = 0; i < 180; ++i) {
    player->Jump();
    walk(1, 1);
  }
  EXPECT_GT(place().x, 9);
}

TEST_F(PlayerTest, NeitherASlopeNorAPushCarriesWhoeverHopsOn) {
  for (const float way : {1.0f, -1.0f})
    for (float start = 0; start < 2; start += 0.25f) {
      player->object().SetPosition(way > 0 ? Vec3(start, 0) : Vec3(11 - start, 4));
      player->riggidBody->SetVelocity({-3 * way, 0});
      float carried = 0;
      for (int i = 0; i < 150; ++i) {
        player->Jump();
        walk(way, 1);
        if (i > 100) carried = std::max(carried, std::abs(player->riggidBody->Velocity().x));
      }
      EXPECT_LT(carried, 0.1f) << start;
    }
}

TEST_F(PlayerTest, WhoeverStandsOnASlopeStays) {
  const Ref<GroundRun> ground = groundRun("_/_");
  for (float x = 22.2f; x < 24; x += 0.4f) {
    player->object().SetPosition(Vec3(x, *ground->HeightAt(x)));
    frames(600);
    EXPECT_NEAR(place().x, x, 0.03f);
    player->Stunned(1);
    frames(50);
    EXPECT_NEAR(place().x, x, 0.03f) << "stunned";
  }
}

TEST_F(PlayerTest, NobodyHangsAtTheEdgeOfADitch) {
  groundRun("__v____");
  for (float start = 26.5f; start < 30; start += 0.25f) {
    player->object().SetPosition(Vec3(start, -1));
    walk(-1, 10);
    player->Jump();
    walk(-1, 110);
    EXPECT_TRUE(place().x < 23.5f || place().y < -2) << start << " ends at " << place().x << ", " << place().y;
  }
}

TEST_F(PlayerTest, ALowStepIsClimbedAndAWallHoldsNobodyUp) {
  player->object().SetPosition(Vec3(-8, 0));
  walk(-1, 90);
  EXPECT_LT(place().x, -11);
  EXPECT_NEAR(place().y, 0.25f, 0.02f);

  player->object().SetPosition(Vec3(11, 4));
  walk(1, 30);
  EXPECT_NEAR(place().x, 11.75f, 0.05f);
  player->Jump();
  walk(1, 60);
  EXPECT_NEAR(place().y, 4, 0.02f);
}

TEST_F(PlayerTest, WalkingEndsAPoseThatWaits) {
  player->animator->SetInt("ActionType", 7);  // a line is in the water
  player->animator->SetTrigger("Action");
  frames(10);
  EXPECT_EQ(player->animator->StateTag(), "action_stay");
  walk(1, 30);
  EXPECT_GT(place().x, 0.5f);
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

TEST_F(PlayerTest, ALongLifeIsCountedOn) {
  player->SecondPassed = 600'000;  // a week of play
  frames(600);
  EXPECT_NEAR(player->SecondPassed, 600'010, 0.1);
}

TEST_F(PlayerTest, TheStickMovesItAndOpenPanelsPauseTheGame) {
  Ref<PlayerHUD> hud = Quorvel.HUD = Object::Make("HUD")->Add<PlayerHUD>();
  hud->SetEnabled(false);
  Inject::Press({10, 10});  // a thumb on the joystick
  Input::SetAxis("Horizontal", 1);
  frames(30);
  float walked = place().x;
  EXPECT_GT(walked, 1);
  EXPECT_EQ(Quorvel.TimeScale, 1);

  const Ref<Object> window = Object::Make("Window");
  window->Add<HudWindow>();
  frames(30);
  EXPECT_EQ(Quorvel.TimeScale, 0);
  EXPECT_NEAR(place().x, walked, 0.1f);
  window->Hide();
  frames(30);
  EXPECT_GT(place().x, walked + 1);
  Input::SetAxis("Horizontal", 0);

  frames(2);
  player->Dash({3, 0}, 0.2f);
  frames(5);
  EXPECT_GT(player->moveDir.x, 3);
  frames(15);
  EXPECT_EQ(player->moveDir.x, 0);
}
