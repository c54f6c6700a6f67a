#include "engine/objects/find.h"
#include "hud/feedback/buff_notification.h"
#include "hud/feedback/quest_notification.h"
#include "hud/feedback/skill_buff_display.h"
#include "hud/hud_test.h"
#include "hud/widgets/gui_tool_tip.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/gui_objective.h"
#include "quests/tutorials/tutorial_pages.h"

using RunningThingsTest = PlayerHudTest;

TEST_F(RunningThingsTest, ABuffShowsItsLastKindAndItsSecondsAsTheyPass) {
  const Ref<CharacterBuffManager> buffs = hud->BuffNoti->BuffManage = thing<CharacterBuffManager>();
  buffs->SetEnabled(false);
  buffs->AddBuff({.Defend = 1, .Duration = 9});
  buffs->AddBuff({.MoveSpeed = 1, .Damage = 2, .Duration = 9});
  buffs->Buffeds[1].Duration = 2.7f;
  frames(3);
  const std::vector<Ref<CharacterBuff>> icons = hud->BuffNoti->Canvas->GetAllBelow<CharacterBuff>();
  ASSERT_EQ(icons.size(), 2u);
  EXPECT_EQ(icons[1]->MyRect->At, Vec2(0, 35));
  EXPECT_EQ(icons[1]->SecText->Text, "2");
  EXPECT_EQ(icons[1]->Tooltip->TextENG, "Super Strength");
}

TEST_F(RunningThingsTest, SkillsCountGameTimeAndCloseRanks) {
  auto use = [&](const char* key, float seconds) {
    const auto skill = std::make_shared<SkillData>();
    skill->Skill = thing<ItemData>();
    skill->Skill->ItemKey = key;
    skill->Level = 1;
    skill->SkillActives.LevelValues.emplace_back().SkilledDuration = seconds;
    hud->SkillBuffs->AddSkillIcon(skill);
    return hud->SkillBuffs->IconLists.back();
  };
  use("SHORT", 1);
  const Ref<SkillIconObject> second = use("LONG", 10);
  Quorvel.TimeScale = 0;
  frames(90);
  EXPECT_EQ(second->TimeText->Text, "11");
  EXPECT_EQ(second->Rect->At.y, -40);
  Quorvel.TimeScale = 1;
  frames(65);
  EXPECT_FALSE(hud->SkillBuffs->IsSkilling("SHORT"));
  EXPECT_EQ(second->Rect->At.y, 0);
  hud->SkillBuffs->RemoveIcon("LONG");
  EXPECT_FALSE(hud->SkillBuffs->IsSkilling("LONG"));
}

TEST_F(RunningThingsTest, WhileALessonIsUpTheNewsBeginBelowAllTasks) {
  manager(Quorvel.playerQuest)->SetEnabled(false);
  hud->MobileTutorial->SetEnabled(false);
  hud->MobileTutorial->PagesList[0].page->Show();
  const Ref<UiRect> news = Find::NamedWithHidden("NewsLines")->Get<UiRect>();
  for (const size_t tasks : {1u, 3u}) {
    const auto quest = std::make_shared<NPCQuestInstance>();
    quest->Objective.resize(tasks);
    hud->Nortification->AddNotificationQuest(quest);
    frames(4);
    const Box last = hud->Nortification->Keyset.back()->Get<UiRect>()->CanvasBox();
    EXPECT_NEAR(news->CanvasBox().min.y, last.min.y - 3, 0.1f);
    EXPECT_NEAR(news->CanvasBox().min.x, last.min.x, 0.1f);
  }
}
