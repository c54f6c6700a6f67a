#include "engine/small_server.h"
#include "npcs/character/npc_dialog_list.h"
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
  const std::string line = PlayerQuestsManager::GetQuestText(NPCQuestList::Defined("LEG4"));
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

TEST_F(QuestTest, NamesOptionsTalkAndStoriesAreImportedFromTheirSheets) {
  const std::map<std::string, std::string> sheets = {
      {"/names", "LED,เล็ก&LED,Little&NOBODY,Nemo&LED"},
      {"/options", "LED-Heal^"},
      {"/talk", "a+b+LED1*Hello(q)*Nothing(comma) thanks+c+normal&too+short"},
      {"/stories", "month$6$rain=ฝนมา,ดี-StoryCloseAll&level$1$RAIN=Rain,Good-Other&no head"},
      {"/file", "1#month$7$flood=Water,Good-StoryCloseAll#Mib&2#cut short"}};
  SmallServer server([&](const SmallServer::Request& request) {
    return SmallServer::Reply{200, sheets.at(request.path)};
  });
  const Ref<QuestAdderManager> importer = thing<QuestAdderManager>();
  const auto import = [&](Routine routine) {
    for (const Running fetching = importer->Run(std::move(routine)); fetching.IsRunning();) frames(1);
  };
  NPCQuestList& led = giver("LED");
  NPCCharacter& form = *Templates::Load<NPCCharacter>("NPCS/LED");

  const std::pair names(form.Name, form.NameENG);
  import(importer->LoadName(server.Address("/names")));
  EXPECT_EQ(std::exchange(form.Name, names.first) + std::exchange(form.NameENG, names.second), "เล็กLittle");

  import(importer->LoadOptionText(server.Address("/options")));
  EXPECT_EQ(led.Get<InteractiveOptionsList>()->Options.size(), 1u);
  import(importer->LoadQuestText(server.Address("/talk")));
  EXPECT_EQ(led.Get<NPCDialogList>()->AllDialog.at(0).TextENG + led.NothingToDo.at(0).TextENG, "Hello?Nothing, thanks");

  importer->Story = Quorvel.StoryLine;
  import(importer->LoadStoryText(server.Address("/stories")));
  ASSERT_TRUE(importer->CheckStoryHas("RAIN"));
  const StoryDialog& rain = *importer->GetStoryHas("RAIN");
  EXPECT_EQ(rain.EventActive + rain.Dialogs.at(0).TextTH + rain.Dialogs.at(0).TextENG, "monthฝนมาRain");

  import(thing<LoadStoryLineSet>()->RequestStory(server.Address("/file")));
  auto& table = Templates::Load<StoryLine>("Game/Root")->Storys;
  ASSERT_EQ(table.back().StoryKey, "FLOOD");
  EXPECT_EQ(table.back().Dialogs.at(0).TextENG, "Water");
  table.pop_back();  // later tests share the template
}

TEST_F(QuestTest, TheLoaderGivesAQuestToItsGiver) {
  DialogLoader loader;
  loader.CurrentNPCQuest = giver("LED");
  loader.Applying("LED8*Too short*******");
  loader.Applying("LED9*Rats*Well(q),Yes-NPCAcceptQuest/Half-***Kill,RAT,3*5,7,,,***true*LED");
  EXPECT_FALSE(giver("LED").FindQuest("LED8"));
  const QuestRef quest = DialogLoader::GetQuestbyQuestKey(giver("LED").ThisNpc, "LED9");
  ASSERT_TRUE(quest);
  EXPECT_EQ(quest->NPCKey + quest->Dialog.at(0).TextENG, "LEDWell?");
  EXPECT_EQ(quest->Dialog[0].Option.size(), 1u);
  EXPECT_EQ(quest->Objective.at(0).Num + quest->QuestRewards.at(0).MoneyGive, 10);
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
