#include "characters/status/buff_manager.h"
#include "characters/status/character_buff_manager.h"
#include "core/game_data.h"
#include "outing_test.h"
#include "world/props/breakables.h"
#include "world/props/tumbleweed.h"

// What lies, grows and blows about out of doors, as the game's own data makes it.
class PropsOutingTest : public OutingTest {
 protected:
  static Ref<Object> lay(const std::string& path, float x, float above = 0) {
    return Object::Copy(Templates::Load(path), groundAt(x) + Vec3(0, above));
  }
};

TEST_F(PropsOutingTest, ATumbleweedHurtsOnceBouncesBackAndFlingsNobody) {
  goToEmptyField();
  for (int round = 0; round < 12; ++round) {
    standAt(24);
    player().HealthPoint = player().HealthPointMax;
    const Ref<Tumbleweed> weed = lay("World/Tumbleweed", 18, 0.6f)->Get<Tumbleweed>();
    ASSERT_TRUE(within(10, [] { return player().HealthPoint < player().HealthPointMax; }));
    const float health = player().HealthPoint;
    EXPECT_LT(weed->Rig->Velocity().x, 0);
    seconds(1);
    EXPECT_FALSE(weed);
    EXPECT_GE(player().HealthPoint, health);
    EXPECT_NEAR(xOf(player()), 24, 0.7f);
  }
}

TEST_F(PropsOutingTest, BadAirHurtsOnlyWithoutItsMask) {
  for (const auto& [scene, door, mask] : {std::tuple{"cave", "deepwood_cave", "MASK"},
                                          {"undersea", "raft_undersea", "DIVEMASK"},
                                          {"desert", "camp_desert", "SANDSCARF"}}) {
    SCOPED_TRACE(scene);
    travel(scene, door);
    const auto isHurt = [] {
      for (const Ref<NPCCharacter>& somebody : Find::All<NPCCharacter>()) somebody->object().Hide();
      return player().HealthPoint < player().HealthPointMax;
    };
    player().HealthPoint = player().HealthPointMax;
    EXPECT_TRUE(within(7, isHurt));
    Find::Named("Game")->Send("Hold", std::string(mask));
    seconds(0.5f);
    player().HealthPoint = player().HealthPointMax;
    EXPECT_FALSE(within(7, isHurt));
  }
}

TEST_F(PropsOutingTest, RuinsBlessWhoeverWalksIntoThemAndTheSparkGoesAlong) {
  goToEmptyField();
  const Ref<Object> ruin = lay("World/Ruin", 30, 3);
  ruin->Send("OnStart");
  seconds(3);
  standAt(30);
  EXPECT_TRUE(within(1, [&] { return !ruin; }));
  EXPECT_EQ(Quorvel.gameData->Buffs->Buffeds.size(), 1u);

  lay("World/RuinLight", 30, 1);
  const std::vector<Buffing>& sparks = Quorvel.gameData->Buffer->Buffed;
  ASSERT_TRUE(within(1, [&] { return !sparks.empty(); }));
  travel("home", "skillfield_home");
  ASSERT_EQ(sparks.size(), 1u);
  EXPECT_TRUE(sparks[0].Buffer);
  EXPECT_TRUE(within(sparks[0].Duration, [&] { return sparks.empty(); }));
}

TEST_F(PropsOutingTest, ACutThicketStaysCutAtTheNextVisit) {
  const auto standing = [] {
    return std::ranges::count(Find::All<ObjectSeal>(), true, [](auto t) { return t->IsAlive; });
  };
  travel("wood", "home_wood");
  const auto before = standing();
  ASSERT_GT(before, 0);
  const float experience = player().Status.EXP;
  kill(*Find::First<ObjectSeal>());
  seconds(1);
  EXPECT_GT(player().Status.EXP, experience);
  travel("home", "home_wood");
  travel("wood", "home_wood");
  EXPECT_EQ(standing(), before - 1);
}
