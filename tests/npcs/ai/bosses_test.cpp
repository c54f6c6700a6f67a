#include "npcs/ai/bosses.h"

#include "characters/damage/damage_on_hit.h"
#include "core/store/save_tool.h"
#include "devtools/walks/fair_fighter.h"
#include "devtools/walks/outfits.h"
#include "engine/drawing/sprite.h"
#include "engine/input/inject.h"
#include "npcs/ai/creatures.h"
#include "outing_test.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"

// A player with the outfit of a fight's level, who fights by the keys.
class BossesTest : public OutingTest {
 protected:
  struct Fight {
    const char* path;
    int level;
    float seconds;
  };
  // The longest they may last without a trade, whose skills would do more than half of it. The chief's armour costs
  // time.
  static constexpr Fight kFights[] = {
      {"NPCS/AEWWY", 18, 60},     {"NPCS/GENB", 32, 110},           {"NPCS/COVITBOSS", 36, 90},
      {"NPCS/ABBOSS", 51, 280},   {"NPCS/SUNDANB", 54, 120},        {"NPCS/BOSS", 60, 150},
      {"NPCS/GHOSTCAP", 44, 110}, {"Creatures/AngryGoat", 62, 130}, {"Creatures/HeardGoat", 64, 110}};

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

TEST_F(BossesTest, WhoeverStepsOutOfEverySecondBlowWinsInTime) {
  goToEmptyField();
  for (const Fight& fight : kFights) {
    SCOPED_TRACE(fight.path);
    const Ref<NPCCharacter> boss = meet(fight);
    FairFighter fighter;
    within(40, [&] {
      fighter.Fight(boss);
      return woundsOf(*boss) > 0.8f;
    });
    ASSERT_TRUE(player().IsAlive);
    EXPECT_LT(fighter.Tally().Seconds / woundsOf(*boss), fight.seconds);
    boss->object().Destroy();
  }
}

TEST_F(BossesTest, WhoeverOnlyHoldsTheKeyLoses) {
  for (const Fight& fight : kFights) {
    SCOPED_TRACE(fight.path);
    goToEmptyField();
    const Ref<NPCCharacter> boss = meet(fight);
    FairFighter fighter(Manner::HoldsTheKey);
    EXPECT_TRUE(within(60, [&] {
      fighter.Fight(boss);
      return !player().IsAlive;
    }));
    EXPECT_LT(woundsOf(*boss), 0.8f);
    boss->object().Destroy();
    player().OnRespawn();
    player().Reborn();
  }
}

// The red ground tells the truth: as wide as the blow, from the gesture until it falls.
TEST_F(BossesTest, WhoeverStandsBesideTheRedGroundIsNotHurtAndWhoeverStandsOnItIs) {
  constexpr float kBody = 0.35f, kMostBlows = 12;
  goToEmptyField();
  for (const Fight& fight : kFights) {
    const Ref<NPCCharacter> boss = meet(fight);
    const Ref<CSAnimation> gesture = boss->Get<CSAnimation>();
    SCOPED_TRACE(fight.path);
    for (const bool isOnIt : {false, true}) {
      if (!gesture) break;
      strike(*boss, 1);
      player().Status.INT = 0;
      float wounds = 0;
      for (int blow = 0; blow < (isOnIt ? kMostBlows : 3) && wounds == 0; ++blow) {
        standAt(xOf(*boss) - 2);
        ASSERT_TRUE(within(12, [&] { return bool(gesture->Self->Image); }));
        const Box ground = gesture->Self->Bounds();
        player().HealthPoint = player().HealthPointMax;
        player().Status.Infected = 0;
        within(3, [&] {
          standAt(isOnIt ? ground.min.x + kBody : ground.min.x - kBody);
          wounds = std::max(wounds, woundsOf(player()));
          return !gesture->Self->Image;
        });
      }
      EXPECT_EQ(wounds > 0, isOnIt);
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

TEST_F(BossesTest, TheChiefWhoFallsWithThePlayerComesBackOnce) {
  travel("boss", "island_boss");
  ASSERT_TRUE(within(60, [] { return !allOf("ABBOSS").empty(); }));
  player().Immortal = false;
  player().HealthPoint = 0;
  seconds(0.1f);
  allOf("ABBOSS").at(0)->HealthPoint = 0;
  EXPECT_TRUE(within(5, [] { return allOf("ABBOSS").empty(); }));
  SaveTool::SetString("ABBOSS_HP_" + Quorvel.PlayerUID(), "0");  // as older saves have it
  ASSERT_TRUE(within(5, [] { return !allOf("ABBOSS").empty(); }));
  const Ref<NPCCharacter> chief = allOf("ABBOSS").at(0);
  seconds(1);
  EXPECT_TRUE(chief);
}

TEST_F(BossesTest, DanWhoFallsWithThePlayerIsCalmToo) {
  travel("island", "raft_island");
  player().IsAlive = false;  // so the kill doesn't count
  kill(*put("NPCS/SUNDANB", 28));
  player().IsAlive = true;
  EXPECT_TRUE(within(1, [] { return !allOf("SUNDANM").empty(); }));
}

TEST_F(BossesTest, WhoHasBeatenTheColonelMeetsHimOnlyToBeThanked) {
  player().Immortal = true;
  Quorvel.playerQuest->StartAcceptQuest(NPCQuestList::Defined("GEN12"));
  for (const bool spars : {true, false}) {
    travel("camp", "village_camp");
    EXPECT_EQ(within(6, [] { return !allOf("GENB").empty(); }), spars);
    if (spars) kill(*allOf("GENB").at(0));
  }
}

TEST_F(BossesTest, TheCavesFogAndGermsGoWithTheirKing) {
  player().Immortal = true;
  travel("cave", "deepwood_cave");
  const Ref<Object> fog = Find::Named("Fog"), company = Find::Named("Company");
  ASSERT_TRUE(fog && company);
  player().IsAlive = false;  // so the kill doesn't count
  kill(*allOf("COVITBOSS").at(0));
  player().IsAlive = true;
  seconds(0.1f);
  EXPECT_FALSE(fog->IsShown() || company->IsShown());
  travel("cave", "deepwood_cave");
  EXPECT_FALSE(Find::Named("Fog") || Find::Named("Company"));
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
