#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/light.h"
#include "engine/physics/physics.h"
#include "game_test.h"
#include "world/interaction/teleport_on_press.h"
#include "world/scene/ground_run.h"
#include "world/scene/side_scroll_camera.h"
#include "world/scene/view_borders.h"
#include "world/sky/game_atmosphere.h"
#include "world/sky/scene_light.h"

class SceneTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    manager(Quorvel.playerManager)->SetEnabled(false);
    player = thing<PlayerCharacter>("Player");
    player->object().SetTag("Player");
    player->SetEnabled(false);
    Quorvel.playerManager->Player = player;
  }
  Ref<SideScrollCamera> addCamera() {
    const Ref<Object> eye = Object::Make("Camera");
    eye->Add<Camera>();
    const Ref<SideScrollCamera> camera = eye->Add<SideScrollCamera>();
    camera->FocusPlayer(true);
    return camera;
  }
  Ref<PlayerCharacter> player;
};

// --- the camera

TEST_F(SceneTest, TheCameraLooksAheadOfThePlayer) {
  const Ref<SideScrollCamera> camera = addCamera();
  player->object().SetScale({-1, 1, 1});  // to the right
  frames(400);
  EXPECT_NEAR(camera->CameraOffset.x, 5, 0.01f);
  EXPECT_NEAR(camera->object().Position().x, 5, 0.01f);
  EXPECT_EQ(camera->object().Position().z, -15);
  player->object().SetScale({1, 1, 1});  // turning on the spot is enough
  frames(400);
  EXPECT_NEAR(camera->CameraOffset.x, -5, 0.01f);
  Quorvel.IsFocusThing = true;
  frames(400);
  EXPECT_NEAR(camera->CameraOffset.x, 0, 0.01f);
}

TEST_F(SceneTest, TheCameraStaysWithinThePlace) {
  const Ref<SideScrollCamera> camera = addCamera();
  const Ref<ViewBorders> borders = thing<ViewBorders>();
  borders->Left = -10;
  borders->Right = 30;
  const struct { float player, eye; } cases[] = {{-9, -2}, {10, 5}, {29, 22}};  // it looks left, 5 ahead
  for (const auto& c : cases) {
    player->object().SetPosition(Vec2{c.player, 3});
    frames(300);
    EXPECT_NEAR(camera->object().Position().x, c.eye, 0.05f);
    EXPECT_NEAR(camera->object().Position().y, 2.5f, 0.05f);
  }
}

TEST_F(SceneTest, TheCameraShakesAndComesBackToThePlayer) {
  const Ref<SideScrollCamera> camera = addCamera();
  const Ref<Object> other = Object::Make("Other");
  frames(2);
  camera->EQ(0.5f, 1);
  float most = 0;
  for (int i = 0; i < 30; ++i) {
    frames(1);
    most = std::max(most, std::abs(camera->CameraOffset.y));
  }
  EXPECT_GT(most, 0.2f);
  EXPECT_LE(most, 0.5f);
  frames(2);
  EXPECT_EQ(camera->CameraOffset.y, 0);

  camera->DirectFocus(other, {0, 0, -6});
  other->Destroy();
  frames(3);
  EXPECT_EQ(camera->FocusObject, Ref<Object>(player->object()));
}

// --- doors

TEST_F(SceneTest, AnExitLeadsBackToWhereOneCameFrom) {
  manager(Quorvel.sceneLoader)->SetEnabled(false);
  const Ref<TeleportOnPress> exit = thing<TeleportOnPress>("Exit"), door = thing<TeleportOnPress>("Door");
  exit->EnterWay = EnterTypeWay::Exit;
  exit->EnterScene = door->EnterScene = "home";
  exit->EnterSceneKey = door->EnterSceneKey = "old";
  Quorvel.sceneLoader->PreviousScene = "wood";
  Quorvel.sceneLoader->SceneKey = "TENT7";
  frames(3);
  ASSERT_FALSE(Quorvel.IsPlayable);  // one may turn round before the cover has gone
  EXPECT_EQ(exit->EnterScene, "wood");
  EXPECT_EQ(exit->EnterSceneKey, "TENT7");
  EXPECT_EQ(door->EnterScene, "home");
}

// --- the ground

TEST_F(SceneTest, GroundFollowsItsLine) {
  const Ref<Object> ground = Object::Make("Ground");
  ground->Hide();
  ground->Add<GroundRun>()->Shape = "_/_\\ _";
  ground->Show();
  const struct { float x, height; } cases[] = {{1, 0}, {3, 0.5f}, {2.5f, 0.15625f}, {5, 1}, {7, 0.5f}, {11, 0}};
  for (const auto& c : cases) {
    const auto hit = Physics::Ray({c.x, 5}, {0, -1}, 20, kGround);
    ASSERT_TRUE(hit) << c.x;
    EXPECT_NEAR(hit->Point.y, c.height, 0.02f) << c.x;
  }
  EXPECT_FALSE(Physics::Ray({9, 5}, {0, -1}, 20, kGround));  // the gap
}

// --- sky and light

TEST_F(SceneTest, TheSkyFollowsTheHour) {
  manager(Quorvel.timer)->SetEnabled(false);
  manager(Quorvel.world)->SetEnabled(false);
  const Ref<LevelConfig> scene = thing<LevelConfig>();
  scene->SetEnabled(false);
  Quorvel.SceneConfig = scene;
  const Ref<Custom2DLight> light = thing<Custom2DLight>();
  const Ref<SkySystem> sky = thing<SkySystem>();
  sky->SceneLight = light;
  sky->SkyColors.resize(24);
  for (size_t i = 0; i < 24; ++i) sky->SkyColors[i].SkyLight = {static_cast<float>(i) / 23, 0, 0};
  const struct {
    float time;
    int row;
  } cases[] = {{0, 0}, {0.5f, 11}, {0.51f, 12}, {1, 23}};
  for (const auto& c : cases) {
    Quorvel.timer->WorldDate.Time = c.time;
    frames(2);
    EXPECT_EQ(sky->Index, c.row);
    EXPECT_NEAR(Darkness::Top().r, static_cast<float>(c.row) / 23, 0.001f);  // at once, while nobody sees it
  }
  Quorvel.IsPlayable = true;
  Quorvel.timer->WorldDate.Time = 0;
  frames(1);
  EXPECT_GT(Darkness::Top().r, 0.9f);  // slowly from now on
  scene->HasSky = false;
  scene->ColorStyle = Colors::Blue;
  frames(1500);
  EXPECT_NEAR(Darkness::Top().b, 1, 0.01f);
}
