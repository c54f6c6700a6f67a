#include <set>

#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/log/job_quests.h"
#include "quests/quest_test.h"
#include "quests/story/event_scripts.h"
#include "quests/story/story_line.h"
#include "world/props/customs.h"

// A character of each job plays the game's own quests. Fights are won, things are found and ways are gone at once.
class AllQuestsTest : public QuestTest, public testing::WithParamInterface<int> {
 protected:
  void finish(const QuestRef& quest) {
    ASSERT_NO_FATAL_FAILURE(begin(quest));
    const std::vector<QuestRef> meanwhile = continuing(quest->QuestKey);
    for (const QuestRef& other : meanwhile) ASSERT_NO_FATAL_FAILURE(begin(other));
    ASSERT_NO_FATAL_FAILURE(end(quest));
    for (const QuestRef& other : meanwhile) ASSERT_NO_FATAL_FAILURE(end(other));
  }

  void begin(const QuestRef& quest) {
    SCOPED_TRACE(quest->QuestKey);
    const std::string who = quest->NPCKey;
    talkTo(who);
    ASSERT_EQ(window().TargetDialogText, quest->Dialog[0].TextNow());
    const bool isTrip = quest->Dialog[0].Option[0].ActionMethod[0].ActionMethod != "NPCAcceptQuest";
    isTrip ? giver(who).NPCAcceptQuest() : answer();
    ASSERT_TRUE(quests().IsQuestCompleted(quest) || quests().IsQuestInComplete(quest));
    frames(10);  // the thanks, where all was there already
  }

  void end(const QuestRef& quest) {
    SCOPED_TRACE(quest->QuestKey);
    if (!quests().IsQuestCompleted(quest)) {
      for (const QuestObjective& objective : quest->Objective) meet(objective);
      ASSERT_TRUE(quests().IsObjectivePassed(quest));
      deliver(quest);
    }
    ASSERT_TRUE(quests().IsQuestCompleted(quest));
    EXPECT_FALSE(quests().IsQuestInComplete(quest));
    played_.insert(quest->QuestKey);
  }

  // What others offer only while this quest runs.
  static std::vector<QuestRef> continuing(const std::string& key) {
    std::vector<QuestRef> found;
    for (const Ref<NPCQuestList>& form : Templates::All<NPCQuestList>("NPCS"))
      for (const auto& quest : form->QuestAll)
        if (quest->ContinueQuestKey == key && quest->QuestKey != key && !quests().IsQuestCompleted(quest.record) &&
            std::ranges::count(found, quest->QuestKey, &NPCQuestInstance::QuestKey) == 0)
          found.push_back(quest.record);
    return found;
  }

  // Some only have news to tell.
  static bool isErrand(const NPCQuestInstance& quest) {
    return !quest.Dialog.empty() && quest.Dialog.back().Option[0].OptionID != "Goodbye";
  }

  void deliver(const QuestRef& quest) {
    int money = bag().Money;
    std::map<std::string, int> things;
    for (const QuestObjective& objective : quest->Objective) {
      if (objective.Is(QuestObjectiveType::Money)) money -= objective.Num;
      if (objective.Item && objective.Key != "BIKE1") things[objective.Key] -= objective.Num;
    }
    for (const QuestReward& reward : quest->QuestRewards) {
      money += reward.MoneyGive;
      if (reward.Item && reward.Item->ItemKey != "BIKE1") things[reward.Item->ItemKey] += reward.Num;
    }
    for (auto& [key, number] : things) number += bag().GetItemNumber(key);
    giver(quest->NPCKey).NPCOpenQuest();
    EXPECT_EQ(bag().Money, money);
    for (const auto& [key, number] : things) EXPECT_EQ(bag().GetItemNumber(key), number) << key;
    frames(10);
    EXPECT_EQ(window().TargetDialogText, quest->CompleteDialog[0].TextNow());
    answer();
  }

  void meet(const QuestObjective& objective) {
    const std::string& key = objective.Key;
    switch (objective.ObjectiveType) {
      using enum QuestObjectiveType;
      case Item:
        return give(*objective.Item, objective.Num);
      case Kill:
        for (int i = 0; i < objective.Num; ++i) beat(key);
        return;
      case Contact:
        return talkTo(key);
      case Complete:
        if (!quests().IsQuestCompleted(key)) finish(NPCQuestList::Defined(key));
        return;
      case Money:
        bag().AddMoney(objective.Num);
        return;
      case Reached:
        return Quorvel.playerManager->ReachedMap(key);
      case Event:
        return key == "KRATONG_ME" ? thing<FloatKratong>()->Float() : Quorvel.playerManager->SetEvented(key);
      case Relationship:
        return Quorvel.relationshipManager->SetRelationShip(key, objective.Num);
      case Wait:
        return Quorvel.timer->TimeTravel(static_cast<float>(objective.Num));
      case Follow:
        return Quorvel.npcManger->AddNPC(giver(key).ThisNpc, "Following", "Following");
      case Jay:
        return waitForMonth(11);
      case All:
        return quests().AcceptingQuest(0);  // some are met only after a while
    }
  }

  // A bicycle is no thing for a bag.
  void give(const ItemData& item, int number) {
    if (item.ItemKey != "BIKE1") return YardTest::give(item.ItemKey, number);
    const Ref<Object> bicycle = item.Mod.GetSpawnObject(0);
    ASSERT_TRUE(bicycle);
    bring(bicycle);
    Quorvel.UpdateBikes();
  }

  static void beat(const std::string& key) {
    static const std::vector<std::string> folders{"NPCS", "Creatures"};
    for (const std::string& folder : folders)
      for (const Ref<KilledAction>& form : Templates::All<KilledAction>(folder)) {
        if (const Ref<DamageManager> being = form->Get<DamageManager>(); !being || being->NPCKey != key) continue;
        const Ref<Object> creature = bring(form->object());
        creature->Get<KilledAction>()->OnDead();
        if (const Ref<OnDeadEvent> flag = creature->Get<OnDeadEvent>()) flag->OnDead();
        return creature->Destroy();
      }
    ADD_FAILURE() << "nobody counts as " << key;
  }

  void waitForMonth(int month) {
    for (int i = 0; i < 30 && Quorvel.timer->MonthInYear + 1 != month; ++i) {
      Quorvel.timer->NextMonth();
      Quorvel.timer->DateUpdate();
    }
    ASSERT_EQ(Quorvel.timer->MonthInYear + 1, month);
  }

  // Whatever they offer, in whatever order, until none has anything left.
  void helpAll(const std::vector<std::string>& people) {
    for (bool isAnyLeft = true; isAnyLeft && !HasFatalFailure();) {
      isAnyLeft = false;
      for (const std::string& key : people)
        if (const QuestRef offer = giver(key).GetFirstQuest(); offer && isErrand(*offer)) {
          isAnyLeft = true;
          ASSERT_NO_FATAL_FAILURE(finish(offer));
        }
    }
  }

  void learnJob(int job) {
    const JobQuestPair& own = kJobQuests[static_cast<size_t>(job - 1)];
    const std::string teacher = OwnerOf(own.First);
    while (!quests().IsCompleted(own.First)) ASSERT_NO_FATAL_FAILURE(finish(giver(teacher).GetFirstQuest()));
    ASSERT_EQ(player().Status.JobIndex, job);
    player().Status.JobLevel = 32;
    ASSERT_EQ(giver(teacher).GetFirstQuest(), NPCQuestList::Defined(own.Second));
    ASSERT_NO_FATAL_FAILURE(finish(giver(teacher).GetFirstQuest()));
    ASSERT_EQ(player().Status.JobClassIndex, 2);
  }

  // Has been where and done what some wait for.
  void earnAll() {
    for (const Ref<NPCQuestList>& form : Templates::All<NPCQuestList>("NPCS"))
      for (const auto& quest : form->QuestAll) {
        if (!quest->MapReached.empty()) Quorvel.playerManager->ReachedMap(quest->MapReached);
        if (!quest->EventNeeded.empty()) Quorvel.playerManager->SetEvented(quest->EventNeeded);
        if (quest->ItemNeeded) give(*quest->ItemNeeded, quest->ItemNeededCount);
        for (int i = 0; i < quest->KillCountNeeded; ++i) beat(quest->KillNeeded);
      }
  }

  void helpEverybody() {
    std::vector<std::string> people;
    std::set<std::string> left;
    for (const Ref<NPCQuestList>& form : Templates::All<NPCQuestList>("Quests")) {
      if (!form->QuestAll.empty()) people.push_back(form->object().Name());
      for (const auto& quest : form->QuestAll)
        if (isErrand(*quest) &&
            (JobOfQuest(quest->QuestKey) == 0 || JobOfQuest(quest->QuestKey) == player().Status.JobIndex))
          left.insert(quest->QuestKey);
    }
    waitForMonth(12);
    for (int i = 0; i < 32 && Quorvel.timer->MonthInYear != 0; ++i) {  // to the first of January
      Quorvel.timer->NextDay();
      Quorvel.timer->DateUpdate();
    }
    for (int month = 1; month <= 12; ++month) {
      player().Status.Infected = month == 12 ? 0.5f : 0;
      waitForMonth(month);
      ASSERT_NO_FATAL_FAILURE(helpAll(people));
    }
    EXPECT_GE(left.size(), 170u);
    for (const std::string& key : played_) left.erase(key);
    EXPECT_EQ(left, std::set<std::string>{}) << "nobody has offered these";
  }

  std::set<std::string> played_;
};

TEST_P(AllQuestsTest, AreOfferedMetAndRewardedUpToThePostcard) {
  const int job = GetParam();
  if (job % 2 == 0)
    for (const char* boss : {"COVITBOSS", "ABBOSS", "SUNDANB", "BOSS"}) beat(boss);
  ASSERT_NO_FATAL_FAILURE(learnJob(job));
  EXPECT_FALSE(Quorvel.StoryLine->GetStory("GOATHEARD")->IsDue());
  earnAll();
  ASSERT_NO_FATAL_FAILURE(job <= 2 ? helpEverybody()
                                   : helpAll({"MIB", "OLD", "MAY", "SUNDAN", "SCIENCE", "DESERTGIRL"}));
  EXPECT_TRUE(Quorvel.StoryLine->GetStory("GOATHEARD")->IsDue());
}
INSTANTIATE_TEST_SUITE_P(EachJob, AllQuestsTest, testing::Range(1, 9));
