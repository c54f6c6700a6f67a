#include "npcs/ai/bosses.h"

#include "characters/damage/damage_on_hit.h"
#include "devtools/walks/fair_fighter.h"
#include "devtools/walks/outfits.h"
#include "engine/drawing/sprite.h"
#include "engine/input/inject.h"
#include "outing_test.h"

// A player with the outfit of a fight's level, who fights by the keys.
class BossesTest : public OutingTest {
 protected:
  struct Fight {
    const char* path;
    int level;
    float seconds;
  };
  static constexpr Fight kFights[] = {{"NPCS/AEWWY", 18, 25},           {"NPCS/GENB", 32, 40},
                                      {"NPCS/COVITBOSS", 36, 57},       {"NPCS/ABBOSS", 51, 100},
                                      {"NPCS/SUNDANB", 54, 70},         {"NPCS/BOSS", 60, 110},
                                      {"Creatures/AngryGoat", 62, 150}, {"Creatures/HeardGoat", 64, 215}};

  void SetUp() override {
    OutingTest::SetUp();
    Inject::ReadKeyTable();
  }

  static void growTo(int level) {
    Outfits::Give(level);
    seconds(0.3f);
  }
  static Ref<NPCCharacter> meet(const Fight& fight) {
    growTo(fight.level);
    standAt(24);
    return put(fight.path, 28);
  }
  static float woundsOf(const DamageManager& being) { return 1 - being.HealthPoint / being.HealthPointMax; }
};

TEST_F(BossesTest, EachLastsItsTimeAndCostsSomeHealth) {
  goToEmptyField();
  for (const Fight& fight : kFights) {
    SCOPED_TRACE(fight.path);
    const Ref<NPCCharacter> boss = meet(fight);
    FairFighter fighter;
    within(30, [&] {
      fighter.Fight(boss);
      return woundsOf(*boss) > 0.8f;
    });
    ASSERT_TRUE(player().IsAlive);
    const float share = woundsOf(*boss);
    EXPECT_NEAR(fighter.Tally().Seconds / share, fight.seconds, fight.seconds * 0.35f);
    EXPECT_GT(fighter.Tally().BarsLost / share, 0.2f);
    EXPECT_LT(fighter.Tally().BarsLost / share, 8);
    boss->object().Destroy();
  }
}

TEST_F(BossesTest, WhoeverStepsBackFromTheMarkedGroundIsNotHit) {
  constexpr float kReaction = 0.25f;
  goToEmptyField();
  for (const Fight& fight : kFights) {
    SCOPED_TRACE(fight.path);
    const Ref<NPCCharacter> boss = meet(fight);
    if (boss->AttackType == DoActionType::MeleeAttack) {
      strike(*boss, 1);
      const Ref<Sprite> mark = Find::Named("Danger")->Get<Sprite>();
      ASSERT_TRUE(within(10, [&] { return bool(mark->Image); }));
      seconds(kReaction);
      Inject::HoldKey("A");
      seconds(1.2f);
      Inject::ReleaseKey("A");
      EXPECT_EQ(woundsOf(player()), 0);
    }
    boss->object().Destroy();
  }
}

TEST_F(BossesTest, TheGoatKeepsHisWoundsButNotHisDeath) {
  player().Immortal = true;
  const auto visit = [] {
    travel("ufo", "desert_ufo");
    return allOf("BOSS").at(0);
  };
  const Ref<NPCCharacter> goat = visit();
  strike(*goat, goat->HealthPointMax / 2);
  const float wounds = woundsOf(*goat);
  EXPECT_NEAR(woundsOf(*visit()), wounds, 0.001f);
  kill(*allOf("BOSS").at(0));
  seconds(0.1f);
  EXPECT_EQ(woundsOf(*visit()), 0);
}

TEST_F(BossesTest, TheChiefsFireBallsBurnOnlyWhoJumpsIntoThem) {
  goToEmptyField();
  growTo(51);
  const Ref<NPCCharacter> chief = put("NPCS/ABBOSS", 26);
  chief->Get<AIController>()->SetEnabled(false);
  seconds(3);
  EXPECT_EQ(woundsOf(player()), 0);
  player().Jump();
  EXPECT_TRUE(within(1, [] { return player().HealthPoint < player().HealthPointMax; }));
  kill(*chief);
  seconds(0.1f);
  EXPECT_FALSE(Find::First<DamageOnHit>());
}

TEST_F(BossesTest, TheCavesFogGoesWithItsKing) {
  player().Immortal = true;
  travel("cave", "deepwood_cave");
  const Ref<Object> fog = Find::Named("Fog");
  ASSERT_TRUE(fog);
  kill(*allOf("COVITBOSS").at(0));
  seconds(0.1f);
  EXPECT_FALSE(fog->IsShown());
  travel("cave", "deepwood_cave");
  EXPECT_FALSE(Find::Named("Fog"));
}

TEST_F(BossesTest, TheBoutForTheBeltIsFoughtToItsEnd) {
  growTo(32);
  travel("boxFinal", "");
  const Ref<NPCCharacter> champion = allOf("BOX").at(0);
  FairFighter fighter;
  EXPECT_TRUE(within(60, [&] {
    fighter.Fight(champion);
    return !champion;
  }));
  EXPECT_GT(fighter.Tally().BarsLost, 0);
  EXPECT_TRUE(Find::Named("WonBelt"));
}
