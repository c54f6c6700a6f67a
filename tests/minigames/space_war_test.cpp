#include "core/game_data.h"
#include "engine/input/inject.h"
#include "engine/input/input.h"
#include "engine/ui/touch_test.h"
#include "engine/ui/way_back.h"
#include "hud/panels/gui_pop_up.h"
#include "minigames/space_war/enemy_ship.h"
#include "minigames/space_war/player_ship.h"
#include "minigames/space_war/space_war_game_play.h"
#include "outing_test.h"

class SpaceWarTest : public OutingTest {
 protected:
  void SetUp() override {
    OutingTest::SetUp();
    travel("spacewar", "pill");
    game = Find::First<SpaceWarGamePlay>();
    ASSERT_TRUE(game);
  }
  Ref<EnemyShip> sendAhead(const char* kind, float distance) {
    const Ref<EnemyShip> foe =
        Object::Copy(Templates::Load(kind), game->Player->object().Position() + Vec3(distance, 0))->Get<EnemyShip>();
    foe->GamePlay = game;
    return foe;
  }
  void emptyTheSky() {
    game->Spawner->SetEnabled(false);
    for (const char* tag : {"Enemy", "Skill"})
      for (const Ref<Object>& thing : Find::Tagged(tag)) thing->Destroy();
    frames(1);
    game->Score = game->Kills = 0;
    game->HP = game->HPMax;
  }
  Ref<SpaceWarGamePlay> game;
};

TEST_F(SpaceWarTest, ShootingAndRammingBothScore) {
  emptyTheSky();
  sendAhead("Space/Gunner", 0);
  seconds(0.2f);
  EXPECT_EQ(game->HP, game->HPMax - 10);
  EXPECT_EQ(game->Score, 15);
  emptyTheSky();
  const Ref<EnemyShip> foe = sendAhead("Space/Gunner", 9);
  Inject::Press(TouchTest::Find("Shower").at(0).middle);
  EXPECT_TRUE(within(6, [&] { return !foe; }));
  EXPECT_EQ(game->Kills, 1);
  EXPECT_EQ(game->HP, game->HPMax);
  EXPECT_TRUE(Find::First<AlienDriver>());
}

TEST_F(SpaceWarTest, TheShipStaysInViewAndComesBackFromAWall) {
  emptyTheSky();
  Input::SetAxis("Vertical", 1);
  seconds(3);
  EXPECT_NEAR(game->Player->object().Position().y, 2.3f, 0.2f);  // below the bars
  Input::SetAxis("Vertical", -1);
  seconds(0.5f);
  EXPECT_LT(game->Player->object().Position().y, 2);
}

TEST_F(SpaceWarTest, AFreshRunBeginsAsTheFirstDid) {
  emptyTheSky();
  game->exp = 0;
  game->AddScore(450, 1);
  game->EXPPlayingMax = 0;
  frames(6);
  game->EXPPlayingMax = 60;
  EXPECT_EQ(game->ShipLevel, 2);
  EXPECT_EQ(game->exp, 150);
  EXPECT_EQ(game->Player->Damage, 30);
  EXPECT_EQ(game->Spawner->NumSpawn, 3);
  game->Hit(game->HPMax);
  frames(1);
  EXPECT_EQ(Clock::Scale(), 0);
  game->TryAgain();
  frames(70);
  EXPECT_EQ(Clock::Scale(), 1);
  EXPECT_EQ(game->HP, game->HPMax);
  EXPECT_EQ(game->Player->Damage, 10);
  EXPECT_EQ(game->Player->ShootDelay, 0.4f);
  EXPECT_FALSE(game->Player->Special);
}

TEST_F(SpaceWarTest, BackAsksAndTheDreamGoesOn) {
  game->AddScore(30, 1);
  for (const auto answer : {&GUIPopUp::No, &GUIPopUp::CloseButton, &GUIPopUp::Yes}) {
    WayBack::Topmost()->Take();
    frames(60);
    EXPECT_EQ(Clock::Scale(), 0);
    EXPECT_EQ(game->Score, 30);
    ((*Quorvel.gameData->QuorvelAskingPopup).*answer)();
    frames(1);
    EXPECT_EQ(Clock::Scale(), 1);
  }
  EXPECT_TRUE(Quorvel.playerManager->IsTravelling());
}

TEST_F(SpaceWarTest, AnAnswerAfterTheDreamWakesNobody) {
  WayBack::Topmost()->Take();
  game->object().Destroy();
  frames(2);
  Quorvel.gameData->QuorvelAskingPopup->Yes();
  EXPECT_FALSE(Quorvel.playerManager->IsTravelling());
  EXPECT_EQ(Clock::Scale(), 1);
}

TEST_F(SpaceWarTest, WhoNeverSleptWakesAtHome) {
  game->Hit(game->HPMax);
  frames(1);
  game->Done();
  EXPECT_TRUE(within(20, [] { return Quorvel.Player() && Quorvel.IsPlayable; }));
  EXPECT_EQ(Scenes::Current(), "myhouse");
  EXPECT_TRUE(Quorvel.playerManager->IsEvented("FROMSPACE"));
}
