#include "engine/world_test.h"

class Sleeper : public Component {
 public:
  bool Ready = false;

  Routine waiting() {
    Tell("begins");
    co_await NextFrame();
    Tell("frame");
    co_await Seconds(0.1f);
    Tell("seconds");
    co_await Until([&] { return Ready; });
    Tell(co_await sum(3));
    co_await EndOfFrame();
    Tell("end");
  }
  Task<std::string> sum(int count) {
    int sum = 0;
    for (int i = 1; i <= count; ++i) {
      sum += i;
      co_await NextFrame();
    }
    co_return Str(sum);
  }
  Routine hiding(std::string name) {
    co_await NextFrame();
    object().Hide();
    Tell(name + " goes on to its next wait");
    co_await NextFrame();
    Tell("never");
  }
  Routine guarded() {
    struct Guard {
      ~Guard() { Tell("lowered"); }
    } guard;
    co_await Seconds(100);
  }
  Routine failing() {
    co_await NextFrame();
    throw std::runtime_error("no boat");
  }
};
DESCRIBE(Sleeper, Component) { METHODS(hiding) }

using Routines = WorldTest;

TEST_F(Routines, WaitForFramesTimeConditionsAndEachOther) {
  Ref<Sleeper> sleeper = Object::Make("Sleeper")->Add<Sleeper>();
  Running running = sleeper->Run(sleeper->waiting());
  EXPECT_EQ(Told(), "begins") << "at once, up to the first wait";
  frames(1);
  EXPECT_EQ(Told(), "frame");
  frames(5);
  EXPECT_EQ(Told(), "");
  frames(2);
  EXPECT_EQ(Told(), "seconds");
  sleeper->Ready = true;
  frames(4);
  EXPECT_EQ(Told(), "6 end") << "3 frames in the inner one, then the end of the same frame";
  EXPECT_FALSE(running.IsRunning());
}

TEST_F(Routines, EndWithTheirObjectButFinishWhatTheyDo) {
  Ref<Object> object = Object::Make("Sleeper");
  Ref<Sleeper> sleeper = object->Add<Sleeper>();
  sleeper->Run(sleeper->guarded());
  object->Send("hiding", "message");  // a message can begin a timed step
  frames(1);
  EXPECT_EQ(Told(), "message goes on to its next wait lowered");
  object->Show();
  frames(5);
  EXPECT_EQ(Told(), "") << "what was ended doesn't come back";
  sleeper->Run(sleeper->guarded());
  object->Destroy();
  frames(1);
  EXPECT_EQ(Told(), "lowered") << "variables of an ended step are destroyed";
}

TEST_F(Routines, AnErrorEndsOnlyItsOwnStep) {
  Ref<Sleeper> sleeper = Object::Make("Sleeper")->Add<Sleeper>();
  sleeper->Run(sleeper->failing());
  frames(3);
  EXPECT_EQ(Log::Count(Log::Level::Error), 1);
}

TEST_F(Routines, ScaledTimeStandsStillAndRealTimeGoesOn) {
  frames(60);
  EXPECT_NEAR(Clock::Now(), 1, 0.001);
  Clock::SetScale(0);
  frames(60);
  EXPECT_NEAR(Clock::Now(), 1, 0.001);
  EXPECT_NEAR(Clock::RealNow(), 2, 0.001);
}
