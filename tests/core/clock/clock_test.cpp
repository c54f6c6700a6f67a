#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "game_test.h"
#include "npcs/registry/npc_manager.h"
#include "world/placed/object_placed_manager.h"

// Hears of new days, as other managers of the game root do.
class DayListener : public Component {
 public:
  int Days = 0;
  std::string Heard;  // the date as it stood then
  void OnNextDay() {
    ++Days;
    const GameDate& date = Quorvel.timer->WorldDate;
    Heard = Str(date.ShownDay(), ' ', date.MonthNow()->MonthNameENG, ' ', date.Year);
  }
};
DESCRIBE(DayListener, Component) { METHODS(OnNextDay) }

class ClockTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    timer = manager(Quorvel.timer);
    timer->WorldDate.Preset = {
        {3, 0, 30, "มกราคม", "January"}, {4, 0.5f, 31, "กุมภาพันธ์", "February"}, {3, 1, 32, "มีนาคม", "March"}};
    days = root_->Add<DayListener>();
    frames(1);  // started
  }
  void at(int64_t time) {
    timer->GameTime = time;
    timer->DateUpdate();
  }
  Ref<GameTimer> timer;
  Ref<DayListener> days;
};

TEST_F(ClockTest, TellsTheDateFromTheSeconds) {
  struct Case {
    int64_t time;
    int month, day, year;
    float hour;
  } cases[] = {
      {7, 0, 0, 2531, 0.28f},           // a new character
      {600, 0, 0, 2531, 24},            // midnight still belongs to the old day
      {600 * 3 + 150, 0, 3, 2531, 6},   // the first month counts from 0
      {600 * 4 + 300, 1, 1, 2531, 12},  // the others from 1
      {600 * 7 + 300, 1, 4, 2531, 12},
      {600 * 8 + 300, 2, 1, 2531, 12},
      {600 * 9 + 300, 2, 2, 2531, 12},  // ten days a year
      {600 * 10 + 300, 0, 0, 2532, 12},
  };
  for (const Case& c : cases) {
    at(c.time);
    EXPECT_EQ(timer->WorldDate.Month, c.month) << c.time;
    EXPECT_EQ(timer->WorldDate.Day, c.day) << c.time;
    EXPECT_EQ(timer->WorldDate.Year, c.year) << c.time;
    EXPECT_NEAR(timer->WorldDate.deltaHour, c.hour, 0.01f) << c.time;
  }
  at(600 * 4 + 150);
  EXPECT_NEAR(timer->WorldDate.deltaMinute, 60, 0.01f);  // a whole hour
}

TEST_F(ClockTest, TicksOnlyWhileSomebodyPlaysAndAnnouncesEachDayOnce) {
  frames(120);
  EXPECT_EQ(timer->GameTime, 0);
  Quorvel.IsPlaying = true;
  frames(60 * 3);
  EXPECT_EQ(timer->GameTime, 3);
  Quorvel.TimeScale = 0;
  frames(120);
  EXPECT_EQ(timer->GameTime, 3);

  at(600 * 4 + 1);
  at(600 * 4 + 2);
  EXPECT_EQ(days->Days, 1);
  EXPECT_EQ(days->Heard, "1 February 2531");
  at(600 * 7 + 1);  // a skip over several days
  EXPECT_EQ(days->Days, 2);
  at(600 * 17 + 1);  // the same day of another year
  EXPECT_EQ(days->Days, 2);
  at(600 * 20 + 1);
  EXPECT_EQ(days->Heard, "1 January 2533");
}

TEST_F(ClockTest, SkippedTimeAgesWhatIsPlantedOnceAndWhoFollowsTwice) {
  manager(Quorvel.objectManager)->AddMoreObject({.Key = "A"});
  manager(Quorvel.npcManger)->FollowerList = {{.NPCKey = "COW"}};
  at(600 + 300);
  timer->NextDay();
  EXPECT_NEAR(static_cast<float>(timer->GameTime), 600 * 2 + 171, 1);  // before seven in the morning
  EXPECT_EQ(Quorvel.objectManager->Objects[0].Time, timer->GameTime - 900);
  const float aged = Quorvel.npcManger->FollowerList[0].AgeCount;
  EXPECT_NEAR(aged, 2 * 471 + 1, 1);
  timer->TimeTravel(30);
  EXPECT_NEAR(Quorvel.npcManger->FollowerList[0].AgeCount, aged + 30, 0.1f);

  for (int i = 0; i < 50; ++i) {
    const int64_t before = timer->GameTime;
    timer->SleepHours();
    EXPECT_GE(timer->GameTime - before, 333);
    EXPECT_LE(timer->GameTime - before, 450);
  }
}

TEST_F(ClockTest, AWorldWithoutMonthsHasNoDateAndDoesNotFail) {
  timer->WorldDate.Preset.clear();
  timer->started();
  Quorvel.IsPlaying = true;
  frames(70);
  EXPECT_EQ(timer->GameTime, 1);
  EXPECT_EQ(days->Days, 0);
}

TEST_F(ClockTest, TellsDurationsInBothLanguages) {
  timer->SecText = {"sec", "วิ"};
  timer->MinText = {"min", "นาที"};
  EXPECT_EQ(timer->SecToRealDate(125), "2:05 นาที");
  Quorvel.Language = GameLanguage::EN;
  EXPECT_EQ(timer->SecToRealDate(-3), "0 sec");
}

TEST_F(ClockTest, RainComesWhenItWasForetoldAndWhereItMay) {
  Ref<GameWorld> world = manager(Quorvel.world);
  Ref<LevelConfig> scene = thing<LevelConfig>();
  frames(1);
  at(600 + 300);
  world->raindayCalled = true;
  world->timeRain = 0.6f;
  frames(1);
  EXPECT_FALSE(world->IsRaining);

  scene->CanRain = false;
  at(600 + 400);
  frames(1);
  EXPECT_FALSE(world->IsRaining);
  EXPECT_FALSE(world->raindayCalled);  // used up all the same

  scene->CanRain = true;
  world->StartRain(1, false);
  Quorvel.TimeScale = 0;
  frames(90);
  EXPECT_TRUE(world->IsRaining);  // a pause stops the rain's time
  Quorvel.TimeScale = 1;
  frames(63);
  EXPECT_FALSE(world->IsRaining);

  at(7);
  timer->WorldDate.Day = 0;
  world->SleepHours();
  EXPECT_EQ(timer->WorldDate.Day, 1);
}
