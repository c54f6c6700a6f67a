#include "characters/character_ability.h"
#include "characters/character_buff_manager.h"
#include "characters/player_character.h"
#include "game_test.h"
#include "items/character_inventory.h"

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
  buffs->AddAttackSpeedBuff({}, 0.5f, 2);
  buffs->AddMoveSpeedBuff({}, 0.2f, 2);
  buffs->AddMoveSpeedBuff({}, 0.3f, 2);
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
