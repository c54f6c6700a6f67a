#include "characters/status/buff_manager.h"

#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "items/item_test.h"
#include "skills/skill_manager.h"

class RuinBuffsTest : public ItemTest {
 protected:
  void SetUp() override {
    ItemTest::SetUp();
    const auto skill = std::make_shared<SkillData>();
    skill->Skill = item("ELECTRO");
    skill->Level = 1;
    skill->SkillActives.LevelValues.emplace_back().SkilledDuration = 300;
    manager(Quorvel.gameData)->Skills = root_->Add<SkillManager>();
    Quorvel.gameData->Skills->SkillDatas = {skill};
    buffs = Quorvel.gameData->Buffer = root_->Add<BuffManager>();
    buffs->Ruins = {"ELECTRO"};
    buffs->BuffObject = Object::Make("Sparks");
    Quorvel.timer->SetEnabled(false);
  }
  static std::string key() { return Quorvel.PlayerUID() + "_BUFFED"; }
  Ref<BuffManager> buffs;
};

TEST_F(RuinBuffsTest, LastsByTheGameClockAndThroughASave) {
  Quorvel.timer->GameTime = 1000;
  const Ref<BuffPicking> another = thing<BuffPicking>();
  buffs->PickedBuff(1);
  buffs->PickedBuff(0);
  buffs->OnGameSaved();
  EXPECT_EQ(SaveTool::GetString(key()), "0|1000|300&");

  buffs->OnGameLoaded();
  ASSERT_EQ(buffs->Buffed.size(), 1u);
  const Ref<Object> sparks = buffs->Buffed[0].Buffer;
  Quorvel.timer->GameTime = 1299;
  frames(2);
  EXPECT_TRUE(sparks && sparks->Parent() == Ref<Object>(player->object()));
  EXPECT_FALSE(another);
  Quorvel.timer->GameTime = 1300;
  frames(1);
  EXPECT_TRUE(buffs->Buffed.empty() && !sparks);
}

TEST_F(RuinBuffsTest, DamagedRecordsAreSkipped) {
  SaveTool::SetString(key(), "&0|5&7|5|300&-1|5|300&0|x|900&");
  buffs->OnGameLoaded();
  ASSERT_EQ(buffs->Buffed.size(), 1u);
  EXPECT_EQ(buffs->Buffed[0].Duration, 900);
}
