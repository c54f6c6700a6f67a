#include "npcs/ai/bosses.h"

#include "characters/body/closeness.h"
#include "characters/damage/damage_on_hit.h"
#include "devtools/walks/fair_fighter.h"
#include "devtools/walks/hands.h"
#include "devtools/walks/outfits.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "engine/input/inject.h"
#include "hud/feedback/action_texts.h"
#include "hud/panels/spoils_banner.h"
#include "hud/player_hud.h"
#include "items/item_manager.h"
#include "npcs/ai/danger_mark.h"
#include "npcs/ai/great_foe.h"
#include "npcs/ai/second_move.h"
#include "outing_test.h"

// A player with the outfit of a fight's level, who fights by the keys.
class BossesTest : public OutingTest {
 protected:
  struct Fight {
    const char* path;
    int level;
    float seconds;
  };
  // Without a trade, whose skills would do more than half of it.
  static constexpr Fight kFights[] = {{"NPCS/AEWWY", 18, 78},           {"NPCS/GENB", 32, 109},
                                      {"NPCS/COVITBOSS", 36, 118},      {"NPCS/ABBOSS", 51, 130},
                                      {"NPCS/SUNDANB", 54, 150},        {"NPCS/BOSS", 60, 131},
                                      {"Creatures/AngryGoat", 62, 156}, {"Creatures/HeardGoat", 64, 125}};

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

TEST_F(BossesTest, WhoeverStepsOutOfTheMarksWinsInTime) {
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
    EXPECT_NEAR(fighter.Tally().Seconds / woundsOf(*boss), fight.seconds, fight.seconds * 0.4f);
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

// A blow reaches whoever leans into it; a second move only who stands there.
TEST_F(BossesTest, NobodyIsHurtOutsideTheMarkedGround) {
  constexpr float kHalfBody = 0.3f, kHair = 0.05f;
  goToEmptyField();
  for (const Fight& fight : kFights) {
    SCOPED_TRACE(fight.path);
    const Ref<NPCCharacter> boss = meet(fight);
    strike(*boss, 1);
    int marks = 0;
    for (int i = 0; i < 4 && boss->AttackType == DoActionType::MeleeAttack; ++i) {
      player().HealthPoint = player().HealthPointMax;
      if (!within(10, [] { return bool(Find::First<DangerMark>()); })) break;
      ++marks;
      const Ref<DangerMark> mark = Find::First<DangerMark>();
      const float aside =
          std::ranges::any_of(boss->object().GetAll<SecondMove>(), &SecondMove::IsUnderWay) ? kHair : kHalfBody;
      within(3, [&] {
        if (mark) standAt(std::min(mark->From(), mark->To()) - aside);
        return !mark;
      });
      EXPECT_EQ(woundsOf(player()), 0);
    }
    EXPECT_TRUE(marks == 4 || boss->AttackType != DoActionType::MeleeAttack);
    boss->object().Destroy();
  }
}

TEST_F(BossesTest, NobodyWalksThroughAGreatFoeOrShovesHimAlong) {
  goToEmptyField();
  player().Immortal = true;
  for (const Fight& fight : kFights)
    for (const float side : {1.0f, -1.0f}) {
      SCOPED_TRACE(Str(fight.path, " ", side));
      standAt(30 - 4 * side);
      const Ref<NPCCharacter> boss = put(fight.path, 30);
      const float edge = HalfWidthOf(boss->object());
      strike(*boss, 1);
      Hands hands;
      const std::string way = side > 0 ? "D" : "A";
      hands.Hold({way});
      seconds(1.8f);
      EXPECT_NEAR((xOf(*boss) - xOf(player())) * side, edge + 0.4f, 0.1f);
      EXPECT_LT((xOf(*boss) - 30) * side, 0.6f);  // the chief hovers so far

      hands.Hold({way, "Space"});  // over him, to the other side
      seconds(1.2f);
      EXPECT_GT((xOf(player()) - xOf(*boss)) * side, edge);
      boss->object().Destroy();
      seconds(0.1f);
    }
}

TEST_F(BossesTest, WhoeverComesToStandInsideAFoeIsSoonBesideHimAndOnTheMap) {
  constexpr float kWall = 75.9f;
  travel("swamp", "deepwood_swamp");
  player().Immortal = true;
  const Ref<NPCCharacter> toad = allOf("AEWWY").at(0);
  for (const float middle : {63.0f, kWall - 1}) {
    toad->object().SetPosition(groundAt(middle));
    standAt(middle + 0.4f);
    seconds(0.8f);
    EXPECT_GT(std::abs(xOf(*toad) - xOf(player())), HalfWidthOf(toad->object()));
    EXPECT_LT(xOf(player()), kWall);
  }
}

TEST_F(BossesTest, AChargeAndACallStayOnTheMap) {
  constexpr float kWall = 75.9f;
  travel("swamp", "deepwood_swamp");
  player().Immortal = true;
  const Ref<NPCCharacter> colonel = put("NPCS/GENB", 70);
  float farthest = 0;
  within(15, [&] {
    standAt(kWall - 0.5f);
    farthest = std::max(farthest, xOf(*colonel));
    return false;
  });
  EXPECT_GT(farthest, kWall - 1);
  EXPECT_LT(farthest, kWall);
  colonel->object().Destroy();

  put("NPCS/COVITBOSS", 70);
  EXPECT_TRUE(within(40, [] {
    standAt(kWall - 0.5f);
    return !allOf("GERM").empty();
  }));
  for (const Ref<NPCCharacter>& germ : allOf("GERM")) EXPECT_LT(xOf(*germ), kWall);
}

TEST_F(BossesTest, TheChiefsBubbleThrowsBackATenthOfOnesHealthAtMost) {
  goToEmptyField();
  growTo(51);
  const Ref<NPCCharacter> chief = put("NPCS/ABBOSS", 32);
  chief->Get<AIController>()->SetEnabled(false);
  seconds(0.2f);
  ASSERT_TRUE(chief->Get<AlienBigBoss>()->attackBack);
  strike(*chief, 50000);
  const float wounds = woundsOf(player());
  EXPECT_GT(wounds, 0.05f);  // through all that one wears at this level
  EXPECT_LE(wounds, 0.101f);
  strike(*chief, 300);  // the bubble is spent
  EXPECT_EQ(woundsOf(player()), wounds);

  player().HealthPoint = 20;
  const Ref<NPCCharacter> another = put("NPCS/ABBOSS", 32);
  strike(*another, 5000);
  EXPECT_LT(player().HealthPoint, 20);
  EXPECT_TRUE(player().IsAlive);
}

TEST_F(BossesTest, TheEndOfAGreatFoeIsTold) {
  goToEmptyField();
  const Ref<NPCCharacter> king = meet(kFights[2]);
  kill(*king);
  EXPECT_TRUE(within(10, [] { return bool(Find::First<SpoilsBanner>()); }));
  EXPECT_GT(Find::Named("Row")->ChildCount(), 0);
}

TEST_F(BossesTest, NothingCoversTheLastWordOfAGreatFoe) {
  goToEmptyField();
  for (const float side : {-1.0f, 1.0f}) {
    SCOPED_TRACE(side);
    growTo(62);
    standAt(24);
    const Ref<NPCCharacter> goat = put("Creatures/AngryGoat", 24 + 6 * side);
    seconds(0.2f);
    kill(*goat);
    Ref<ChatBox> mouth;
    const auto speaks = [&] {
      for (const Ref<ChatBox>& box : Find::All<ChatBox>())
        if (box->isVisible && box->BG->object().IsActive() && box->Owner->Get<Triumph>()) mouth = box;
      return bool(mouth);
    };
    ASSERT_TRUE(within(2, speaks));
    player().Inventory->AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey("MILK"), 3);
    Quorvel.AddActionText("A notice of so many words that they need two lines", {}, "", 5, true);
    for (int moments = 8; moments > 0; --moments) {
      seconds(0.4f);
      const Box words = mouth->BG->Bounds(), seen = Camera::Main()->View();
      EXPECT_EQ(words.Shared(seen).size, words.size);
      EXPECT_FALSE(std::ranges::any_of(Find::All<GUIActionText>(), [&](const Ref<GUIActionText>& notice) {
        return notice->Get<UiGroup>()->Alpha > 0 && PlayerHUD::Behind(notice->Rect()).Overlaps(words);
      }));
    }
    ASSERT_TRUE(within(15, [] { return !IsGreatFoeAbout(); }));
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
