#include "core/clock/game_timer.h"
#include "core/travel/player_manager.h"
#include "engine/data/scenes.h"
#include "engine/input/inject.h"
#include "engine/ui/graphics.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_place.h"
#include "hud/feedback/quest_notification.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/quest_bikes.h"
#include "quests/log/quest_focus.h"
#include "quests/quest_test.h"
#include "quests/screens/gui_objective.h"
#include "quests/screens/gui_quest_detail.h"
#include "quests/story/event_scripts.h"
#include "quests/story/story_line.h"
#include "world/interaction/teleport_on_press.h"
#include "world/scene/shown_when.h"
#include "world/vehicles/bike.h"

static QuestObjective Asks(QuestObjectiveType kind, const std::string& key, int number = 1) {
  const bool isItem = kind == QuestObjectiveType::Item;
  return {.ObjectiveType = kind, .Item = isItem ? Quorvel.GetItemByKey(key) : nullptr, .Num = number, .Key = key};
}

TEST_F(QuestTest, AQuestIsPaidWhollyAndRewardedOnce) {
  const QuestRef quest = ownQuest();
  quest->Objective = {Asks(QuestObjectiveType::Item, "MILK", 3), Asks(QuestObjectiveType::Money, "", 500)};
  give("MILK", 3);
  bag().Money = 200;
  EXPECT_FALSE(quests().PayObjective(quest));
  EXPECT_EQ(bag().GetItemNumber("MILK"), 3);

  quest->Objective.clear();
  for (int press = 0; press < 3; ++press) giver("LED").NPCAcceptQuest();
  EXPECT_EQ(bag().Money, 207);
}

TEST_F(QuestTest, ForgedShoesAreNotGivenAway) {
  const QuestRef quest = ownQuest();
  quest->Objective = {Asks(QuestObjectiveType::Item, "BOOT2")};
  give("BOOT2", 1);
  bag().GetCollector("BOOT2")->Data = 5;
  EXPECT_FALSE(quests().IsObjectivePassed(quest));
  give("BOOT2", 1);
  EXPECT_TRUE(quests().PayObjective(quest));
  EXPECT_EQ(bag().GetCollector("BOOT2")->Data, 5);
}

TEST_F(QuestTest, AcceptingAgainKeepsTheKillsAndFarOnesCountOnce) {
  const QuestRef quest = ownQuest();
  quest->Objective = {Asks(QuestObjectiveType::Kill, "RAT", 2)};
  giver("LED").NPCAcceptQuest();
  const Vec3 here = player().object().Position();
  for (int i = 0; i < 5; ++i) quests().AddKillCount(here + Vec3(12, 0), "RAT", "LED9", 1, false);
  EXPECT_EQ(quests().Killed.size(), 1u);
  giver("LED").NPCAcceptQuest();
  EXPECT_EQ(quests().GetKillCount("LED9", "RAT"), 1);
  quests().AddKillCount(here, "RAT", "LED9", 1, false);
  giver("LED").NPCAcceptQuest();
  EXPECT_TRUE(quests().IsCompleted("LED9"));
}

TEST_F(QuestTest, AnErrandThatTeachesAJobNamesThatJob) {
  const Ref<GUIRewardInstance> reward = Object::Make("Reward")->Add<GUIRewardInstance>();
  reward->Label = reward->object().Add<Label>();
  const std::pair<int, const char*> jobs[] = {{0, "ทหาร"}, {2, "พ่อค้า"}, {7, "คนครัว"}};
  for (const auto& [job, name] : jobs) {
    reward->GiveJob(job, 1);
    EXPECT_EQ(reward->Label->Text, name);
  }
}

TEST_F(QuestTest, WhoKnewGrandpaTellsOfHimBeforeAnErrandOfTheirOwn) {
  for (const auto& [person, question, memory] :
       {std::tuple{"EAK", "OLD4", "EAK4"}, {"MAY", "OLD7", "MAY4"}, {"SCIENCE", "OLD10", "SCIENCE8"}}) {
    NPCQuestList& teller = giver(person);
    const QuestRef own = teller.GetFirstQuest();
    quests().StartAcceptQuest(own);
    frames(10);
    EXPECT_EQ(teller.GetFirstQuest(), own);
    quests().StartAcceptQuest(NPCQuestList::Defined(question));
    frames(10);
    EXPECT_EQ(teller.GetFirstQuest()->QuestKey, memory);
    quests().ApplyContact(person);
    EXPECT_FALSE(quests().IsObjectivePassed(NPCQuestList::Defined(question))) << "a greeting tells nothing";
  }
}

TEST_F(QuestTest, CalmDanTakesInWhatHeAskedForBefore) {
  const QuestRef asked = NPCQuestList::Defined("SUNDAN3");
  quests().AddCompleteKey("SUNDAN1");
  quests().StartAcceptQuest(asked);
  for (int i = 0; i < 8; ++i) quests().AddKillCount({}, "ALIEN", "SUNDAN3", 1, true);
  giver("SUNDANM").NPCOpenQuest();
  EXPECT_TRUE(quests().IsQuestCompleted(asked));
  EXPECT_FALSE(quests().IsQuestInComplete(asked));
}

TEST_F(QuestTest, AVisitStaysWhateverElseIsAcceptedAndCountsFromTheAcceptance) {
  const QuestRef letter = ownQuest(), errand = std::make_shared<NPCQuestInstance>("งานอื่น", "TID9");
  letter->Objective = {Asks(QuestObjectiveType::Contact, "FRM"), Asks(QuestObjectiveType::Contact, "OLD")};
  errand->Objective = {Asks(QuestObjectiveType::Contact, "FRM")};
  const auto hasVisited = [](const QuestRef& quest) {
    return quests().ProgressOf(quest->Objective[0], quest->QuestKey).IsMet;
  };
  giver("LED").NPCAcceptQuest();
  quests().ApplyContact("FRM");
  quests().StartAcceptQuest(errand);
  EXPECT_TRUE(hasVisited(letter));
  EXPECT_FALSE(hasVisited(errand));
  giver("LED").NPCAcceptQuest();
  EXPECT_TRUE(hasVisited(letter)) << "its giver was only spoken to again";
  quests().ApplyContact("FRM");
  EXPECT_TRUE(hasVisited(errand));
  EXPECT_TRUE(quests().PayObjective(errand));
  quests().RemoveIncompleteQuest(errand);
  EXPECT_TRUE(hasVisited(letter));

  quests().ApplyContact("SUNDANM");
  EXPECT_TRUE(quests().CheckContact("SUNDAN")) << "Dan is Dan, calm or not";
}

TEST_F(QuestTest, WhomAnErrandNamesIsNeededUntilThen) {
  ownQuest()->Objective = {Asks(QuestObjectiveType::Complete, "S1ORN"), Asks(QuestObjectiveType::Contact, "TID")};
  giver("LED").NPCAcceptQuest();
  EXPECT_TRUE(quests().IsNPCNeeded("SORN") && quests().IsNPCNeeded("TID"));
  EXPECT_FALSE(quests().IsNPCNeeded("SO"));
  quests().AddCompleteKey("S1ORN");
  quests().ApplyContact("TID");
  EXPECT_FALSE(quests().IsNPCNeeded("SORN") || quests().IsNPCNeeded("TID"));
}

TEST_F(QuestTest, ANeededBicycleIsTakenOnceAndGivenBackOnce) {
  const QuestRef quest = ownQuest();
  quest->Objective = {Asks(QuestObjectiveType::Money, "", 999999)};
  quest->ItemNeeded = item("BIKE1");
  for (const char* key : {"BIKE1", "BIKE1", "BIKE2"}) thing<Bike>()->Key = key;
  const Ref<Bike> lent = thing<Bike>();
  lent->Key = "BIKE1";
  lent->IsFreeBike = true;
  Quorvel.UpdateBikes();
  EXPECT_EQ(Quorvel.gameData->GetBikesAround(), 2);
  for (int press = 0; press < 3; ++press) giver("LED").NPCAcceptQuest();
  EXPECT_EQ(QuestBikes::Count(), 1);
  EXPECT_TRUE(Quorvel.gameData->GetBike("BIKE2"));
  quests().QuestAbadonned(quest);
  quests().QuestAbadonned(quest);
  EXPECT_EQ(QuestBikes::Count(), 2);
}

TEST_F(QuestTest, AQuestCanBeDeclinedGivenUpAndTakenAgain) {
  quests().AddCompleteKey("FRM1");
  talkTo("LED");
  answer(1);
  EXPECT_FALSE(isTalking() || quests().IsQuestInComplete("LED1"));
  for (int round = 0; round < 2; ++round) {
    talkTo("LED");
    answer(0);
    give("CORN", 4);
    frames(5);
    const Ref<GUIObjective> row = Find::First<GUIObjective>();
    ASSERT_TRUE(row);
    EXPECT_EQ(Texts::WithoutTags(row->Number->Text), round == 0 ? "4/5" : "");
    quests().QuestAbadonned(quests().GetIncompleteQuest("LED1"));
    frames(5);
    EXPECT_FALSE(Find::First<GUIObjective>());
  }
}

TEST_F(QuestTest, WhoeverResignsLeavesTheLessonsToo) {  // or the last one would be over before its time
  quests().StartAcceptQuest(NPCQuestList::Defined("FRM12"));
  Quorvel.gameData->ResetJob();
  EXPECT_FALSE(quests().IsQuestInComplete("FRM12"));
}

TEST_F(QuestTest, AFestivalQuestEndsWithItsMonth) {
  const QuestRef quest = ownQuest();
  quest->MonthNeeded = Quorvel.timer->MonthInYear + 1;
  quests().StartAcceptQuest(quest);
  frames(2);
  EXPECT_TRUE(quests().IsQuestInComplete(quest));
  Quorvel.timer->NextMonth();
  frames(70);
  EXPECT_FALSE(quests().IsQuestInComplete(quest));
}

TEST_F(QuestTest, EachMonthHasAFestivalAndATaskForIt) {
  std::set<int> told{1}, asked;  // January's comes after the first night
  Scenes::Inspect("village", [&](const Object& top) {
    for (const auto& calendar : top.GetAllBelow<ShowOnMonth>())
      for (const auto& news : calendar->object().GetAllBelow<AddEvent>())
        if (std::ranges::count(Quorvel.StoryLine->Storys, news->EventKey, &StoryDialog::EventPara))
          told.insert(calendar->MonthToShows.begin(), calendar->MonthToShows.end());
  });
  for (const Ref<NPCQuestList>& giver : Templates::All<NPCQuestList>("Quests"))
    for (const auto& quest : giver->QuestAll) asked.insert(quest->MonthNeeded);
  asked.erase(0);
  EXPECT_EQ(told.size(), 12u);
  EXPECT_EQ(asked.size(), 12u);
}

TEST_F(QuestTest, BesideTheStoryTheVillageMarksTwoErrandsAtMost) {
  std::vector<Ref<NPCQuestList>> people;
  Scenes::Inspect("village", [&](const Object& top) {
    for (const auto& person : top.GetAllBelow<NPCCharacter>())
      people.push_back(Templates::Load<NPCQuestList>("NPCS/" + person->NPCKey));
  });
  for (const char* key : {"JOBBED", "KORN2"}) quests().AddCompleteKey(key);
  quests().AddKillCount({}, "SNAKE", "", 1, true);
  Quorvel.playerManager->ReachedMap("hill");
  for (const char* latest : {"FRM1", "LED1", "KORN1", "TID2", "BENZ1", "NEW2", "JOE1"}) {
    quests().AddCompleteKey(latest);
    for (int& month = Quorvel.timer->MonthInYear = 0; month < 12; ++month) {
      std::vector<std::string> marked;
      for (const Ref<NPCQuestList>& giver : people)
        if (const QuestRef offer = giver ? giver->GetFirstQuest() : nullptr;
            offer && offer->IsForceShowMark && !offer->QuestName.starts_with("<color"))
          marked.push_back(offer->QuestKey);
      EXPECT_LE(marked.size(), 2u) << testing::PrintToString(marked) << " after " << latest;
    }
  }
}

TEST_F(QuestTest, TheLogReadsWhatItCanAndWritesItAgain) {
  const struct {
    const char *name, *found, *written;
  } texts[] = {{"_Q_INCOMPLETE", "GEN11+GONE4++SORN1+", "GEN11+S1ORN+"},
               {"_Q_COMPLETED", ",NIG11,JOBBED,,NIG11", "NIG11,JOBBED,NIG11,"},
               {"_Q_KILLED", "|WILD|3|GEN11,|TIGER|1,|RAT,|ELP|x|,", "|WILD|3|GEN11,|TIGER|1|,|ELP|0|,"},
               {"_Q_CONTACT", "|JAY|2,|", "|JAY|2,"},
               {"_Q_DOING", "GEN11,18250&FAT12&", "GEN11,18250&"}};
  for (const auto& text : texts) SaveTool::SetString(Quorvel.PlayerUID() + text.name, text.found);
  quests().LoadQuest();
  quests().SaveQuest();  // before the completed keys have arrived
  for (const auto& text : texts) EXPECT_EQ(SaveTool::GetString(Quorvel.PlayerUID() + text.name), text.written);
}

TEST_F(QuestTest, TheScreenFollowsTheMostUsefulQuest) {
  for (const char* key : {"LED1", "KORN1", "GEN2"}) quests().StartAcceptQuest(NPCQuestList::Defined(key));
  const struct {
    std::vector<Bystander> people;
    std::string onMap, away, chosen;
  } cases[] = {{{}, "", "", "GEN2"},
               {{}, "", "GEN", "KORN1"},
               {{}, "GRL3", "", "KORN1"},
               {{{"GEN", 9, true}, {"LED", 3, true}}, "", "", "LED1"},
               {{{"GEN", 3, true}, {"LED", 3, true}}, "", "", "GEN2"},
               {{{"GRL", 5, false, true}}, "", "", "KORN1"}};
  for (const auto& c : cases) {
    const QuestFocus focus{quests(), c.people, [&](const std::string& key) { return key != c.away; },
                           [&](const std::string& key) { return key == c.onMap; }};
    EXPECT_EQ(focus.Choose()->QuestKey, c.chosen);
  }
}

TEST_F(QuestTest, TheScreenShowsTheTrackedQuestARowForEachObjective) {
  const QuestRef tracked = ownQuest(), other = std::make_shared<NPCQuestInstance>("งานอื่น", "TID9");
  for (const char* key : {"MILK", "WOOD", "ROPE", "NAIL"})
    tracked->Objective.push_back(Asks(QuestObjectiveType::Item, key));
  tracked->Objective.push_back(Asks(QuestObjectiveType::Follow, "JAY"));  // its row never tells that it is met
  other->Objective = {Asks(QuestObjectiveType::Item, "CLOTH")};
  give("ROPE", 1);
  Quorvel.npcManger->FollowerList.push_back({.NPCKey = "JAY", .SceneStay = NPCFollower::kFollowing});
  for (const QuestRef& quest : {tracked, other}) quests().StartAcceptQuest(quest);
  quests().Track(tracked);
  const auto seen = [] {
    std::string all;
    for (const Ref<GUIObjective>& row : Quorvel.HUD->Nortification->object().GetAllBelow<GUIObjective>())
      all += Str(row->Index, row->currentObjective->Key, IsShown(row->Passed) ? "! " : " ");
    return all;
  };
  frames(2);
  EXPECT_EQ(seen(), "0MILK 1WOOD 2ROPE! 3NAIL 4JAY ");
  quests().AddCompletedQuestToList(tracked);
  quests().RemoveIncompleteQuest(tracked);
  frames(3);
  EXPECT_EQ(seen(), "0CLOTH ");
}

TEST_F(QuestTest, ATripAcceptsItsQuestAndHasAWayBack) {
  quests().AddCompleteKey("NEW2");  // Jo waits for it
  const struct {
    std::string quest, scene, back;
  } trips[] = {{"JOE1", "race", "village"}, {"BOX5", "box", "village"}, {"DESERTGIRL4", "ufo", "desert"}};
  for (const auto& trip : trips) {
    const std::string who = OwnerOf(trip.quest);
    for (const auto& quest : giver(who).QuestAll)
      if (quest->QuestKey != trip.quest) quests().AddCompleteKey(quest->QuestKey);
    talkTo(who);
    answer(1);  // the first only accepts
    frames(120);
    settle();
    ASSERT_EQ(Scenes::Current(), trip.scene);
    EXPECT_TRUE(quests().IsQuestInComplete(trip.quest));
    const std::vector<Ref<TeleportOnPress>> doors = Find::AllWithHidden<TeleportOnPress>();
    EXPECT_TRUE(std::ranges::any_of(doors, [&](const auto& door) { return door->EnterScene == trip.back; }));
    travel("home");
  }
}

TEST_F(QuestTest, AKeyThatGoesDownWhileTheTextIsWrittenNeverAnswers) {
  std::vector<NPCDialog> pages;
  ASSERT_TRUE(Facade::ReadDialog(pages, "?,Yes-NPCCloseAll", "A1"));
  pages.front().TextTH = "ไม่เคยได้ยินเรื่องแบบนี้มาก่อนเลย";
  pages.front().Option.front().TextOption = "จริงเหรอ";
  const PointerPress key{-1, {}};
  for (bool hasRead : {false, true}) {
    window().object().Show();
    window().SetDialog(pages);
    window().RunDialog();
    frames(hasRead ? 90 : 2);
    ASSERT_EQ(window().IsBeingWritten(), !hasRead);
    window().pointerPressed(key);
    frames(90);
    window().pointerClicked(key);
    frames(2);
    EXPECT_EQ(isTalking(), !hasRead);
  }
}

TEST_F(QuestTest, AKeyChoosesAnAnswerOnlyAfterAPause) {
  Inject::ReadKeyTable();
  std::vector<NPCDialog> pages;
  ASSERT_TRUE(Facade::ReadDialog(pages, "?,Yes-NPCCloseAll", "A1"));
  pages.front().TextTH = "ไปไหม";
  pages.front().Option.front().TextOption = "ไป";
  pages.front().Option.push_back(pages.front().Option.front());
  for (const char* key : {"E", "Return"}) {
    const auto strike = [&] {
      Inject::HoldKey(key);
      frames(5);
      Inject::ReleaseKey(key);
      frames(15);
    };
    window().object().Show();
    window().SetDialog(pages);
    window().RunDialog();
    for (int i = 0; i < 10; ++i) strike();
    EXPECT_TRUE(isTalking()) << key;
    frames(40);
    strike();
    EXPECT_FALSE(isTalking()) << key;
  }
}

TEST_F(QuestTest, WhoeverSteersToLaterWhileOneStillSpeaksIsUnderstood) {
  Inject::ReadKeyTable();
  talkTo("MIB");
  for (const auto& [key, wait] : {std::pair("Right", 600), {"Return", 30}}) {
    ASSERT_TRUE(isTalking());
    Inject::HoldKey(key);
    frames(5);
    Inject::ReleaseKey(key);
    frames(wait);
  }
  EXPECT_FALSE(isTalking() || quests().IsQuestInComplete("MIB1"));
}

TEST_F(QuestTest, OfSeveralAnswersNoneTakesAHurriedTap) {
  std::vector<NPCDialog> pages;
  ASSERT_TRUE(Facade::ReadDialog(pages, "?,Yes-NPCCloseAll", "A1"));
  pages.front().TextTH = "ไปไหม";
  pages.front().Option.front().TextOption = "ไป";
  pages.front().Option.push_back(pages.front().Option.front());
  window().object().Show();
  window().SetDialog(pages);
  window().RunDialog();
  frames(30);
  const Vec2 answer = UiPlaces::OnScreen(*window().OptionLoader->Canvas->object().Child(0)).Around().Center();
  window().OptionDelay = 1;
  window().RunDialog();
  const auto tap = [&](int pause) {
    frames(pause);
    Inject::Press(answer);
    frames(2);
    Inject::Release();
    frames(2);
  };
  tap(2);  // on the page: all is written at once, and the answers come
  tap(45);
  EXPECT_TRUE(isTalking());
  tap(20);
  EXPECT_FALSE(isTalking());
}

TEST(GUIObjectiveTest, TellsWaitsInDaysOrHours) {
  Quorvel.Language = GameLanguage::EN;
  const std::pair<int, const char*> cases[] = {{3000, "5 Days"}, {300, "12 Hours"}, {600, "24 Hours"},
                                               {0, "0 Hours"},   {30, "1.2 Hours"}, {10, "0.4 Hours"},
                                               {1500, "2 Days"}, {2100, "4 Days"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(GUIObjective::SecToDay(seconds, true), text);
  Quorvel.Reset();
}
