#include "world/scene/shown_when.h"

#include "core/clock/game_timer.h"
#include "core/travel/player_manager.h"
#include "game_test.h"
#include "quests/log/player_quests_manager.h"

using ShownWhenTest = GameTest;

TEST_F(ShownWhenTest, FestivalsKeepTheirDaysAndHours) {
  manager(Quorvel.timer)->SetEnabled(false);
  const Ref<Object> flags = Object::Make("Flags"), shirt = Object::Make("Shirt");
  const Ref<ShowOnMonth> nights = thing<ShowOnMonth>();
  nights->MonthToShows = {4};
  nights->TargetObjects = {flags, {}};
  nights->AllTime = false;
  nights->TimeStart = 18;
  nights->TimeEnd = 6;
  const Ref<ShowOnMonthShirt> clothes = thing<ShowOnMonthShirt>();
  clothes->MonthToShow = 4;
  clothes->Elements = {shirt};
  nights->DayIn = clothes->DayIn = 13;
  nights->DayOut = clothes->DayOut = 15;
  struct Case {
    int month, day;
    float hour;
    bool flags, shirt;
  };
  for (const Case& c : {Case{4, 12, 20, false, false},
                        {4, 13, 20, true, true},
                        {4, 14, 12, false, true},
                        {4, 15, 3, true, false},
                        {5, 14, 20, false, false}}) {
    Quorvel.timer->WorldDate.Month = c.month - 1;
    Quorvel.timer->WorldDate.Day = c.day;
    Quorvel.timer->WorldDate.deltaHour = c.hour;
    frames(1);
    EXPECT_EQ(flags->IsShown(), c.flags) << c.month << '/' << c.day;
    EXPECT_EQ(shirt->IsShown(), c.shirt) << c.month << '/' << c.day;
  }
}

TEST_F(ShownWhenTest, AQuestDoneLaterCountsOnlyForThoseWhoKeepLooking) {
  manager(Quorvel.playerManager);
  manager(Quorvel.playerQuest);
  std::vector<Ref<Object>> stations;
  for (const bool keepsLooking : {false, true}) {
    const Ref<ShowWhenQuest> rule = thing<ShowWhenQuest>();
    rule->CompleteKey = "BOY1";
    rule->Enabled = true;
    rule->OnUpdate = keepsLooking;
    rule->OBJ = stations.emplace_back(Object::Make("Station"));
  }
  frames(6);
  EXPECT_FALSE(stations[1]->IsShown());
  Quorvel.playerQuest->AddCompleteKey("BOY1");
  frames(1);
  EXPECT_FALSE(stations[0]->IsShown());
  EXPECT_TRUE(stations[1]->IsShown());
}
