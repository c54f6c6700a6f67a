#include "engine/input/inject.h"
#include "engine/net/web.h"
#include "engine/small_server.h"
#include "engine/ui/graphics.h"
#include "quests/achievements/achievement_system.h"
#include "quests/quest_test.h"
#include "quests/screens/daily_reward.h"
#include "quests/spare/scripts.h"
#include "quests/story/event_scripts.h"
#include "quests/story/last_boss_manager.h"
#include "quests/story/story_line.h"
#include "quests/tutorials/tutorial_pages.h"

TEST_F(QuestTest, AStoryComesUntilItIsReadAndThenNeverAgain) {
  const auto saved = [] {
    Quorvel.story->SaveStory();
    return Texts::Contains(SaveTool::GetString(Quorvel.PlayerUID() + "_STORY"), "GONEHOME");
  };
  Quorvel.story->StoryPassed = {"CHILDRENSDAY"};
  Unasked::MaySpeak = true;
  frames(200);
  ASSERT_TRUE(isTalking());
  Quorvel.HUD->CloseAll();
  EXPECT_FALSE(saved());
  frames(90);
  answer();
  answer();
  EXPECT_TRUE(Quorvel.story->IsStoryEnded("GONEHOME") && saved());
  frames(200);
  EXPECT_FALSE(isTalking());
}

TEST_F(QuestTest, StoriesComeAlsoToWhoeverWalksOnTheNewestFirst) {
  Inject::ReadKeyTable();
  Inject::HoldKey("D");
  frames(5);
  Quorvel.playerManager->SetEvented("CHILDRENSDAY");
  Unasked::MaySpeak = true;
  const auto next = [this] {
    for (int i = 0; i < 65 && !isTalking(); ++i) frames(1);
    return window().ReadedDialog ? window().ReadedDialog->DialogID : "nothing";
  };
  EXPECT_EQ(next(), "STORY_GONEHOME_0") << "festivals come after what greets a newcomer";
  frames(3);
  answer();
  frames(3);
  answer();
  EXPECT_EQ(next(), "STORY_CHILDRENSDAY_0");
  Inject::ReleaseKey("D");
}

TEST_F(QuestTest, ThanksComeBeforeTheStoryThatFollowsThem) {
  const QuestRef quest = ownQuest();
  quest->CompleteDialog = {{.TextTH = "ขอบใจ", .TextENG = "Thanks"}};
  quests().StartAcceptQuest(quest);
  Quorvel.story->StoryPassed = {"GONEHOME"};
  Inject::ReadKeyTable();
  Inject::HoldKey("D");  // stories wait for nobody who walks
  Unasked::MaySpeak = true;
  giver("LED").NPCAcceptQuest();
  Quorvel.playerManager->SetEvented("CHILDRENSDAY");
  for (int i = 0; i < 65 && !isTalking(); ++i) frames(1);
  EXPECT_EQ(window().TargetDialogText, quest->CompleteDialog[0].TextNow());
  Inject::ReleaseKey("D");
}

TEST_F(QuestTest, WhoeverAsksFirstStopsAlsoSomebodyWhoWalksBy) {
  Quorvel.story->StoryPassed = {"GONEHOME", "CHILDRENSDAY"};
  giver("MIB").AskingDelay = 0.5f;
  giver("MIB").GetFirstQuest()->IsAskYouFirst = true;
  Inject::ReadKeyTable();
  Inject::HoldKey("D");
  Unasked::MaySpeak = true;
  frames(20);
  EXPECT_FALSE(isTalking());
  frames(20);
  EXPECT_TRUE(isTalking());
  Inject::ReleaseKey("D");
}

TEST_F(QuestTest, LessonsComeInTheirOrderAndGoOnAfterWhateverHidThem) {
  TutorialShowPages& lessons = *Quorvel.HUD->MobileTutorial;
  const auto shown = [&] {
    const auto up = std::ranges::find_if(lessons.PagesList, [](const TutorialPage& one) { return IsShown(one.page); });
    return up == lessons.PagesList.end() ? "none" : up->page->Name();
  };
  SaveTool::SetInt("FirstPlay", 0);
  Quorvel.story->StoryPassed = {"GONEHOME", "CHILDRENSDAY"};
  Unasked::MaySpeak = true;
  lessons.StartTutorial();
  for (TutorialPage& one : lessons.PagesList) one.Time = 2;
  Quorvel.story->StoryEnded.push_back("GONEHOME");
  frames(150);
  const std::string first = shown();
  EXPECT_EQ(first, "TheWay") << "the house's own lessons are for the house";
  talkTo("LED");
  EXPECT_EQ(shown(), "none");
  Quorvel.HUD->CloseAll();
  frames(10);
  EXPECT_EQ(shown(), first);
  frames(120);
  const std::string second = shown();
  EXPECT_NE(second, first);
  player().Status.Infected = 0.1f;
  frames(150);
  EXPECT_EQ(shown(), "none") << "the advice for the sick lies over them";
  player().Status.Infected = 0;
  frames(10);
  EXPECT_EQ(shown(), second);
}

TEST_F(QuestTest, TalkIsTypedWithTheNameInGreyAndWithoutOtherTags) {
  player().Name = "<size=99>Mali";
  Quorvel.HUD->OpenOnlyDialog({{.TextTH = "<color=red>น้ำ</color>\n<NAME>!", .TextENG = "-"}}, "test");
  frames(4);
  EXPECT_EQ(window().DialogText->Text, "น้ำ <color=grey>Mali</color> !");
  EXPECT_EQ(window().DialogText->VisibleCharacters, 2);
}

TEST_F(QuestTest, AnAnswerActsAsSoonAsItIsThereAndATapCompletesThePage) {
  window().OptionDelay = 0.2f;
  NPCOption bye;
  bye.TextOption = "ไป";
  bye.ActionMethod = {{.ActionMethod = "CloseAll"}};
  const std::vector<NPCDialog> page{{.TextTH = std::string(90, '.'), .TextENG = "-", .Option = {bye}}};
  Quorvel.HUD->OpenOnlyDialog(page, "test");
  frames(4);
  window().GoOn();
  frames(1);
  EXPECT_FALSE(window().IsBeingWritten());
  EXPECT_TRUE(isTalking());
  Quorvel.HUD->OpenOnlyDialog(page, "test");
  frames(20);
  ASSERT_TRUE(window().IsBeingWritten());
  answer();
  EXPECT_FALSE(isTalking());
}

TEST_F(QuestTest, AnswersShareTheirRow) {
  for (const size_t count : {1u, 2u, 3u, 4u}) {
    NPCOption answer;
    answer.TextOption = "ไป";
    Quorvel.HUD->OpenOnlyDialog({{.TextTH = "ไหม", .TextENG = "?", .Option = std::vector(count, answer)}}, "test");
    frames(4);
    const Ref<UiRect> row = window().OptionLoader->Canvas;
    ASSERT_EQ(row->object().ChildCount(), static_cast<int>(count));
    float leftmost = 0;
    for (const Ref<Object>& button : row->object().Children()) {
      const Ref<UiRect> place = button->Get<UiRect>();
      leftmost = std::min(leftmost, place->At.x - place->Width());
    }
    EXPECT_GE(leftmost, -row->Width()) << count;
  }
}

TEST_F(QuestTest, WhatHidesUntilAFlagComesBackWithIt) {
  const Ref<Object> door = Object::Make("Door");
  door->Hide();
  door->Add<ShowWhenEventPassed>()->Evented = "OPENED";
  door->Show();
  frames(2);
  EXPECT_FALSE(door->IsShown());
  Quorvel.playerManager->SetEvented("OPENED");
  frames(2);
  EXPECT_TRUE(door->IsShown());
}

TEST_F(QuestTest, LordGoatTakesTheFormOfTheStoryAndIsGoneAtItsEnd) {
  const auto formAtNextVisit = [this] {
    travel("ufo", "desert_ufo");
    const Ref<NPCCharacter> goat = LastBossManager::getMainBoss();
    return goat ? goat->object().Name() : "nobody";
  };
  EXPECT_EQ(formAtNextVisit(), "LordGoat");
  quests().AddKillCount({}, "SUNDANB", "", 1, true);
  EXPECT_EQ(formAtNextVisit(), "AngryGoat");
  quests().AddCompleteKey("SCIENCE6");
  EXPECT_EQ(formAtNextVisit(), "HeardGoat");
  Quorvel.playerManager->SetEvented("GOATFINISHED");  // whether or not anybody had asked for it
  EXPECT_EQ(formAtNextVisit(), "nobody");
}

TEST_F(QuestTest, TheDropLaneLeavesThePalmThatAQuestNeeds) {
  quests().StartAcceptQuest(NPCQuestList::Defined("PLM1"));
  give("PALM", 16);
  const Ref<Object> lane = bring(Templates::Load("World/DropLane"));
  frames(1);
  const int money = bag().Money;
  for (int press = 0; press < 2; ++press) lane->Send("Drop");
  EXPECT_EQ(bag().GetItemNumber("PALM"), 10);
  EXPECT_EQ(bag().Money, money + 6 * item("PALM")->Price);
}

TEST_F(QuestTest, AnAchievementIsToldOnceAfterTheArrivalAndOutlivesAnOlderSave) {
  Quorvel.IsLoadingScene = true;
  Achieve("ACHIEVEMENT_1_0");
  Achieve("ACHIEVEMENT_1_0");
  frames(2);
  EXPECT_TRUE(Quorvel.Achievements->NotificationList.empty());
  Quorvel.IsLoadingScene = false;
  frames(2);
  EXPECT_EQ(Quorvel.Achievements->NotificationList.size(), 1u);
  SaveTool::SetString("ACHIEVEMENTS", ",ACHIEVEMENT_1_5,NONSENSE");
  Quorvel.Achievements->ReloadAchievements();
  EXPECT_TRUE(Quorvel.Achievements->IsAchievementPassed("ACHIEVEMENT_1_5"));
  EXPECT_EQ(SaveTool::GetString("ACHIEVEMENTS"), ",ACHIEVEMENT_1_5,NONSENSE,ACHIEVEMENT_1_0");
}

TEST_F(QuestTest, TheDaysGiftGoesByTheClockPageAndIsGivenOnce) {
  SmallServer server([](const SmallServer::Request&) {
    return SmallServer::Reply{200, "<p><span id=t1>07/03/2567</span>"};
  });
  write("save/settings.json", R"({ "clockPage": ")" + server.Address("/clock") + "\" }");
  Storage::SetFolder((folder_ / "save").string());
  Quorvel.IsInternetWarning = 2;
  Web::PretendReachable(true);
  player().Status.JobIndex = 5;
  player().Status.JobLevel = 10;
  const int money = bag().Money;
  DailyReward& gift = *Quorvel.HUD->DayReward;
  Unasked::MaySpeak = true;
  Quorvel.story->StoryPassing("GONEHOME");
  for (int i = 0; i < 5000 && !IsShown(gift.Frame); ++i) {
    frames(1);
    usleep(300);
  }
  Web::PretendReachable({});
  EXPECT_EQ(gift.Day, 7);
  gift.GetReward();
  gift.GetReward();
  EXPECT_EQ(bag().Money, money + 380);
  EXPECT_EQ(bag().GetItemNumber("RICESEED2"), 30);
  EXPECT_FALSE(DailyReward::DayOfPage("<span id=t1>12:30</span>"));
}

TEST_F(QuestTest, KillsAndFlagsAreSavedSoonAndWithTheBag) {
  const auto saved = [](const std::string& key) { return SaveTool::GetString(key); };
  const std::string uid = Quorvel.PlayerUID();
  quests().AddKillCount({}, "RAT", "", 2, true);
  frames(200);
  EXPECT_EQ(saved(uid + "_Q_KILLED"), "|RAT|2|,");
  give("PALM", 1);
  Quorvel.playerManager->SetEvented("BUILDBOAT");
  frames(200);
  EXPECT_TRUE(Texts::Contains(saved("EVENT_" + uid), "BUILDBOAT"));
  EXPECT_TRUE(Texts::Contains(saved(uid + "_AllInventory_INV_" + uid), "PALM"));
}

TEST_F(QuestTest, AThingCompletesAQuestOrCountsAsATalkByBeingThere) {
  quests().AddCompleteKey("MIB1");
  quests().StartAcceptQuest(NPCQuestList::Defined("MIB2"));
  quests().SaveQuest();
  const Ref<AddSuccessQuest> goal = Object::Make("Goal")->Add<AddSuccessQuest>();
  goal->QuestKey = "MIB2";
  goal->SaveQuest = true;
  frames(2);
  EXPECT_FALSE(quests().IsQuestInComplete("MIB2"));
  EXPECT_TRUE(Texts::Contains(SaveTool::GetString(Quorvel.PlayerUID() + "_Q_COMPLETED"), "MIB1,MIB2,"));

  const Ref<NPCCharacter> led = giver("LED").ThisNpc;
  Object::Make("Greeting")->Add<QuestTrigger>()->npc = led;
  frames(2);
  EXPECT_TRUE(quests().IsContacted("LED"));
}
