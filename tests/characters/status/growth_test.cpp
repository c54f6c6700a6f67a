#include "characters/player/player_character.h"
#include "characters/status/character_ability.h"
#include "characters/status/character_buff_manager.h"
#include "core/travel/player_manager.h"
#include "game_test.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"

// How characters grow, tire and are strengthened for a while.
class GrowthTest : public GameTest {
 protected:
  static CharacterStatus grown() {
    CharacterStatus status;
    status.Level = status.JobLevel = 1;
    status.EXPMax = status.JobEXPMax = 100;
    status.STRExpMax = status.AGIExpMax = status.INTExpMax = 10;
    status.EnergyMax = status.FoodMax = 100;
    return status;
  }
};

TEST_F(GrowthTest, ExperienceBecomesLevels) {
  struct Case {
    const char* name;
    int level;
    float exp, expMax;
    int levelAfter, points;
    float expAfter;
  };
  const Case cases[] = {{"not yet", 1, 99, 100, 1, 0, 99},
                        {"one", 1, 100, 100, 2, 3, 0},
                        {"several at once", 1, 300, 100, 3, 6, 80},
                        {"full", 200, 500, 100, 200, 0, 99},
                        {"full, with a damaged maximum", 200, 3e8f, 2e8f, 200, 0, 2e8f}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    CharacterStatus status = grown();
    status.Level = c.level;
    status.EXP = c.exp;
    status.EXPMax = c.expMax;
    status.StatusUpdate({});
    EXPECT_EQ(status.Level, c.levelAfter);
    EXPECT_EQ(status.Point, c.points);
    EXPECT_FLOAT_EQ(status.EXP, c.expAfter);
  }
}

TEST_F(GrowthTest, AJobEndsAtTheTopOfItsClass) {
  CharacterStatus status = grown();
  status.JobIndex = 1;
  for (int jobClass : {1, 2}) {
    status.JobClassIndex = jobClass;
    status.NextJobLevel(100);
    EXPECT_EQ(status.JobLevel, jobClass == 1 ? 32 : 64);
  }
}

TEST_F(GrowthTest, WorkTeachesUntilTheTopOfAClassIsNear) {
  const std::tuple<int, int, bool> cases[] = {
      {1, 31, false}, {1, 32, true}, {2, 32, false}, {2, 61, false}, {2, 62, true}};
  for (const auto& [jobClass, level, isMaster] : cases) {
    CharacterStatus status = grown();
    status.JobClassIndex = jobClass;
    status.JobLevel = level;
    EXPECT_EQ(status.IsMaster(), isMaster) << jobClass << ", " << level;
  }
}

TEST_F(GrowthTest, AbilitiesAreKeptAsText) {
  struct Case {
    const char *read, *written;
  };
  for (const Case& c : {Case{"FLY|1,SWIM|2.5,", "FLY|1,SWIM|2.5,"}, Case{"", "RUN|1,"}, Case{",", ","},
                        Case{"FLY|x,torn,fly|2,", "FLY|0,fly|2,"}}) {
    auto abilities = thing<CharacterAbility>();
    abilities->AddNewAbility("RUN");
    abilities->ReadSaveData(c.read);
    EXPECT_EQ(abilities->GetSaveData(), c.written);
  }
}

TEST_F(GrowthTest, ASecondBuffOfAKindMakesTheFirstLonger) {
  auto buffs = thing<CharacterBuffManager>();
  auto bag = thing<CharacterInventory>();
  bag->UpdateEnabled = false;
  buffs->Inventory = bag;
  buffs->AddBuff(BuffType::AttackSpeed, {}, 0.5f, 2);
  buffs->AddBuff(BuffType::MoveSpeed, {}, 0.2f, 2);
  buffs->AddBuff(BuffType::MoveSpeed, {}, 0.3f, 2);
  ASSERT_EQ(buffs->Buffeds.size(), 2u);
  frames(1);
  EXPECT_FLOAT_EQ(bag->AttackSpeedAdditive, 0.5f);
  EXPECT_FLOAT_EQ(bag->MoveSpeedAdditive, 0.35f + 0.3f);
  Quorvel.TimeScale = 0;
  frames(120);
  EXPECT_EQ(buffs->Buffeds.size(), 2u);
  Quorvel.TimeScale = 1;
  frames(70);
  EXPECT_FALSE(buffs->IsStacked(BuffType::AttackSpeed));
  EXPECT_TRUE(buffs->IsStacked(BuffType::MoveSpeed));
  EXPECT_FLOAT_EQ(bag->AttackSpeedAdditive, 0);
}

// What the player makes of food, joy and experience.
class NeedsTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    manager(Quorvel.playerManager)->SetEnabled(false);
    player = Quorvel.playerManager->Player = thing<PlayerCharacter>("Player");
    player->Status.FoodMax = 200;
    player->Status.Food = player->Status.Energy = 10;
  }
  Ref<PlayerCharacter> player;
};

TEST_F(NeedsTest, AMealGivesWhatItSays) {
  auto item = thing<ItemData>("Meal");
  item->Mod.Food = 20;
  item->Mod.FoodPercent = 0.1f;
  item->Mod.Energy = 5;
  item->Mod.Infected = -0.2f;
  player->Status.Infected = 0.5f;
  ItemCollector stack;
  stack.Item = item;
  player->OnEatItem(stack);
  EXPECT_FLOAT_EQ(player->Status.Food, 50);
  EXPECT_FLOAT_EQ(player->Status.Energy, 15);
  EXPECT_FLOAT_EQ(player->Status.Infected, 0.3f);

  item->Mod = {};
  item->Mod.TypePill = 1;
  player->Status.STR = 5;
  player->Status.AGI = 1;
  player->Status.INT = 3;
  player->OnEatItem(stack);
  EXPECT_EQ(player->Status.Point, 6);
  EXPECT_EQ(player->Status.STR + player->Status.AGI + player->Status.INT, 3);
}

TEST_F(NeedsTest, AMasterLearnsNoMoreOfAJob) {
  struct Case {
    int job, jobClass, level;
    bool learns;
  };
  for (const Case& c : {Case{0, 1, 1, false}, Case{3, 1, 31, true}, Case{3, 1, 32, false}, Case{3, 2, 32, true},
                        Case{3, 2, 62, false}}) {
    CharacterStatus& status = player->Status;
    status.JobIndex = c.job;
    status.JobClassIndex = c.jobClass;
    status.JobLevel = c.level;
    status.JobEXP = 0;
    player->ApplyJobEXP(10);
    EXPECT_EQ(status.JobEXP, c.learns ? 10 : 0) << c.job << c.jobClass << c.level;
  }
}
