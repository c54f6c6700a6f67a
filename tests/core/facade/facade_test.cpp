#include "characters/damage/damage_package.h"
#include "core/ext/sizes.h"
#include "core/game_data.h"
#include "engine/ui/graphics.h"
#include "game_test.h"
#include "hud/feedback/notices.h"
#include "quests/log/player_quests_manager.h"

class FacadeTest : public GameTest {
 protected:
  Ref<GameData> gameRoot() { return root_->Add<GameData>(); }
};

TEST_F(FacadeTest, KnowsWhatKindOfThingAKeyIs) {
  EXPECT_TRUE(Facade::IsFish("SQUID"));
  EXPECT_FALSE(Facade::IsFish("fish"));
  EXPECT_TRUE(Facade::IsMelee(DamagesType::Hand));
  EXPECT_FALSE(Facade::IsMelee(static_cast<DamagesType>(17)));  // two kinds at once
  EXPECT_TRUE(Facade::IsKillSomething("BEAR"));
  EXPECT_FALSE(Facade::IsKillSomething("ROCK"));
}

TEST_F(FacadeTest, WorksWithTextsOfBothLanguages) {
  EXPECT_EQ(Facade::ToMoneyFormat("1234567"), "1,234,567");
  EXPECT_EQ(Facade::ToMoneyFormat("abc"), "abc");
  EXPECT_TRUE(Facade::IsThai("ก้ำ"));  // one letter, two marks
  EXPECT_FALSE(Facade::IsThai("ก้ำ", 2));
  EXPECT_FALSE(Facade::IsThai("Jay"));
  EXPECT_EQ(Facade::GetText("FISHERMAN10"), "FISHERMAN");
  EXPECT_EQ(Facade::GetOnlyLetter("JAY 12!"), "JAY");
  EXPECT_FLOAT_EQ(Facade::SpeakLength("one two three", GameLanguage::EN), 0.6f);
  EXPECT_FLOAT_EQ(Facade::SpeakLength("สวัสดีครับ", GameLanguage::TH), 1.0f);
  Quorvel.LevelName = {{"dock", "ท่าเรือ", "Dock"}};
  EXPECT_EQ(Quorvel.GetLevelName("dock"), "ท่าเรือ");
  EXPECT_EQ(Quorvel.GetLevelName("nowhere"), "nowhere");
}

TEST_F(FacadeTest, WritesSizesOfFiles) {
  const std::pair<int64_t, const char*> cases[] = {
      {0, "0.0Bytes"}, {512, "512.0Bytes"}, {1000, "1.0KB"}, {1536, "1.5KB"}, {1048576, "1.0MB"}};
  for (const auto& [bytes, text] : cases) EXPECT_EQ(Facade::ByteToFormatSize(bytes), text);
  EXPECT_EQ(ToUnit::Unit(1048576), "<color=#c9ff00>1.00</color> MB.");
  EXPECT_EQ(StaticBase::FromMBToFileSize(1536), "1 GB");
  EXPECT_EQ(StaticBase::FromBToFileSize(1536), "1.5 KB");
}

TEST_F(FacadeTest, CountsScores) {
  Quorvel.AddScore("kill", 2);
  Quorvel.AddScore("kill", 3);
  Quorvel.SetMaxScore("speed", 5);
  Quorvel.SetMaxScore("speed", 3);
  ASSERT_EQ(Quorvel.Scores.size(), 2u);
  EXPECT_EQ(Quorvel.Scores[0].Score, 5);
  EXPECT_EQ(Quorvel.Scores[1].Score, 5);
}

TEST_F(FacadeTest, TheWaitingOverlayStaysWhileAnythingIsHeld) {
  Ref<GameData> data = gameRoot();
  data->WaitingIcon = thing<PreloadGUI>();
  data->BlockerClick = thing<Image>();
  const auto isUp = [&] { return data->WaitingIcon->object().IsShown(); };
  Quorvel.StartWaiting(Colors::White, "loadingscene", false);
  Quorvel.StartWaiting(Colors::White, "map", false);
  Quorvel.StartWaiting(Colors::White, "map", false);  // held once
  Quorvel.StopWaiting("map");
  EXPECT_TRUE(isUp());
  Quorvel.StartWaiting(Colors::White, "cloud", false);
  Quorvel.StopWaiting("all");
  EXPECT_TRUE(isUp());
  EXPECT_EQ(data->PreloadID, std::vector<std::string>{"loadingscene"});
  Quorvel.StopWaiting("loadingscene");
  EXPECT_FALSE(isUp());
  EXPECT_FALSE(data->BlockerClick->CatchesTouches);
}

TEST_F(FacadeTest, OneWarningAtATime) {
  Ref<GameData> data = gameRoot();
  frames(2);
  Quorvel.AddMiniWarning("Hot!", "fire", {}, 1);
  Quorvel.AddMiniWarning("Wet!", "water", {}, 1);  // too soon
  Quorvel.AddMiniWarning("Wet!", "water", {}, 1, true);
  Quorvel.AddMiniWarning("Wet!", "water", {}, 1, true);
  ASSERT_EQ(data->WarningTexts.size(), 2u);
}

TEST_F(FacadeTest, ThePlayerMayActWhenNothingCoversTheScreen) {
  Ref<GameData> data = gameRoot();
  Ref<Object> panel = Object::Make("Panel");
  data->PreloadObjects = {panel, {}};
  frames(1);
  EXPECT_FALSE(Quorvel.IsPlayable);
  panel->Hide();
  frames(1);
  EXPECT_TRUE(Quorvel.IsPlayable);
  Quorvel.IsLoadingLevel = true;
  frames(1);
  EXPECT_FALSE(Quorvel.IsPlayable);
}

TEST_F(FacadeTest, TakingAJobDropsTheQuestsOfTheOldOne) {
  manager(Quorvel.playerQuest);
  for (const char* key : {"A", "B", "C"}) {
    auto quest = std::make_shared<NPCQuestInstance>();
    quest->QuestKey = key;
    if (quest->QuestKey == "A") quest->NoQuestKey = "JOBBED";
    Quorvel.playerQuest->InCompleteQuest.push_back({quest});
  }
  Quorvel.playerQuest->ManualSelectedQuestKey = "A";
  Quorvel.ClearOtherJobQuest();
  EXPECT_EQ(Quorvel.playerQuest->ManualSelectedQuestKey, "") << "or no other would be followed";
  ASSERT_EQ(Quorvel.playerQuest->InCompleteQuest.size(), 2u);
  EXPECT_EQ(Quorvel.playerQuest->InCompleteQuest[0].QuestInstance->QuestKey, "B");
}
