#include "engine/time/engine_part.h"
#include "engine/world_test.h"

// Tells when each part of a frame has its turn. Silent in all other tests.
static bool listens = false;
template <const char* what>
static void Say() {
  if (listens) Tell(what);
}
static constexpr char kInput[] = "input", kPhysics[] = "world-moves", kLayout[] = "layout", kDrawing[] = "drawing",
                      kEnd[] = "saving";
static const bool witnessPart = EnginePart::Add([] {
  EnginePart part("the frame's witness", PartPlace::Presses);
  part.input = Say<kInput>;
  part.physics = Say<kPhysics>;
  part.beforeDrawing = Say<kLayout>;
  part.draw = Say<kDrawing>;
  part.frameEnd = Say<kEnd>;
  return part;
}());

class Clerk : public Component {
 public:
  void started() override { Tell("started"); }
  void physicsStep() override { Tell("physicsStep"); }
  void frame() override {
    Tell("frame");
    object().Destroy();
    Scenes::Load("next");
  }
  void lateFrame() override { Tell("lateFrame"); }
  void destroyed() override { Tell("removed"); }
};
DESCRIBE(Clerk, Component) {}

class Lamp : public Component {
 public:
  void drawGui() override { Tell("drawGui"); }
  void disabled() override { Tell("scene-ends"); }
  Routine waiting() {
    co_await NextFrame();
    Tell("timed-step");
    co_await EndOfFrame();
    Tell("end-of-frame");
  }
};
DESCRIBE(Lamp, Component) {}

class AFrame : public WorldTest {
 protected:
  AFrame() : WorldTest(true) {}
  ~AFrame() override { listens = false; }
};

TEST_F(AFrame, HasThisOrder) {
  write("scenes/next.json", R"({"objects": []})");
  Ref<Lamp> lamp = Object::Make("Lamp")->Add<Lamp>();
  frames(1);  // the second frame has the first step of physics
  Object::Make("Clerk")->Add<Clerk>();
  lamp->Run(lamp->waiting());
  listens = true;
  Frame::Run(true);
  EXPECT_EQ(Told(),
            "input started physicsStep world-moves frame timed-step lateFrame removed layout drawing drawGui "
            "end-of-frame scene-ends saving");
}
