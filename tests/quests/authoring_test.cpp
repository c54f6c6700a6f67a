#include "engine/small_server.h"
#include "quests/authoring/importers.h"
#include "quests/authoring/sheet_readers.h"
#include "quests/quest_test.h"
#include "quests/story/story_line.h"
#include "world/interaction/interactive_options.h"

TEST(SheetTest, ASecondReadingAddsTheOtherLanguage) {
  std::vector<NPCDialog> pages;
  ASSERT_TRUE(Facade::ReadDialog(pages, "ไปไหม(q),ไป-NPCAcceptQuest-x|ขอบใจ", "A1"));
  ASSERT_TRUE(Facade::ReadDialog(pages, "Well(comma) go(q),Yes-Other/No-NPCCloseAll|Thanks|More", "A1"));
  ASSERT_EQ(pages.size(), 2u);
  EXPECT_EQ(pages[0].TextTH + pages[0].TextENG, "ไปไหม?Well, go?");
  ASSERT_EQ(pages[0].Option.size(), 2u);
  EXPECT_EQ(pages[0].Option[0].ActionMethod[0].ActionMethod, "NPCAcceptQuest");
  EXPECT_EQ(pages[0].Option[1].OptionID, "A1_dialog_0_op_1");
}

TEST(SheetTest, ARecordIsReadAsFarAsItGoes) {
  const auto withFields = [](size_t count) {
    return Facade::ReadQuest("A1*Name****Reached,Dock,1" + std::string(count - 6, '*'));
  };
  for (const size_t cutOff : {10u, 14u, 15u}) EXPECT_FALSE(withFields(cutOff)) << cutOff;
  EXPECT_EQ(withFields(11)->Objective[0].Key, "dock");
  EXPECT_TRUE(withFields(19)->RemoveItemAfterNeeded);
  EXPECT_FALSE(withFields(20)->RemoveItemAfterNeeded);
  for (const char* broken : {"A1*N*Hi,Yes********", "A1*N****Kill,RAT*****", "A1*N*****1,2,MILK****"})
    EXPECT_FALSE(Facade::ReadQuest(broken)) << broken;
}

TEST_F(QuestTest, AQuestSurvivesItsOwnLine) {
  const std::string line = PlayerQuestsManager::GetQuestText(NPCQuestList::Defined("OLD2"));
  EXPECT_EQ(PlayerQuestsManager::GetQuestText(PlayerQuestsManager::GetQuestFromText(line)), line);
}

TEST_F(QuestTest, ASheetIsImportedAndAnErrorPageIsNot) {
  SmallServer server([](const SmallServer::Request& request) {
    const bool isSheet = request.path == "/sheet";
    return SmallServer::Reply{isSheet ? 200 : 404,
                              Str("a+b+LED9*", isSheet ? "Test" : "Error", "*********LED*****4*flag+c+quest")};
  });
  const QuestRef quest = ownQuest();
  const Ref<QuestAdderManager> importer = thing<QuestAdderManager>();
  for (const char* path : {"/sheet", "/gone"})
    for (const Running import = importer->Run(importer->LoadQuestText(server.Address(path))); import.IsRunning();)
      frames(1);
  EXPECT_EQ(quest->QuestNameENG, "Test");
  EXPECT_EQ(quest->MonthNeeded, 4);
}

TEST_F(QuestTest, ImportedOptionsReplaceTheOldOnes) {
  const Ref<NPCCharacter> led = giver("LED").ThisNpc;
  thing<QuestAdderManager>()->ApplyOption({led}, {"MIB-Heal", "LED-OpenGive/evented/WEDDED/99&&Heal", "LED"});
  const std::vector<InteractiveOption>& options = led->Get<InteractiveOptionsList>()->Options;
  ASSERT_EQ(options.size(), 2u);
  EXPECT_EQ(options[0].Type, InteractType::CallHUD);
  EXPECT_EQ(options[0].Evented, "WEDDED");
  EXPECT_EQ(options[1].Type, InteractType::CallSelf);
}

TEST_F(QuestTest, AStoryIsWrittenInOneLanguageAndThenInTheOther) {
  StoryLine& table = *Quorvel.StoryLine;
  ASSERT_TRUE(DialogReader::ApplyingDialog(table, "ฝนมา,ดี-StoryCloseAll", "HUD", "rain", "month", "6"));
  ASSERT_TRUE(DialogReader::ApplyingDialog(table, "Rain(q),Good-Other", "HUD", "RAIN", "level", "1"));
  EXPECT_FALSE(DialogReader::ApplyingDialog(table, "No answer", "HUD", "RAIN", "", ""));
  const StoryDialog& story = *table.GetStory("RAIN");
  ASSERT_EQ(story.Dialogs.size(), 1u);
  EXPECT_EQ(story.EventActive, "month");
  EXPECT_EQ(story.Dialogs[0].TextTH + story.Dialogs[0].TextENG, "ฝนมาRain?");
  EXPECT_EQ(story.Dialogs[0].Option.at(0).ActionMethod.at(0).ActionMethod, "StoryCloseAll");
}
