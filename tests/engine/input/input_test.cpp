#include "engine/input/input.h"

#include "engine/drawing/camera.h"
#include "engine/input/events.h"
#include "engine/input/inject.h"
#include "engine/input/input_state.h"
#include "engine/world_test.h"

namespace {

class InputTest : public WorldTest {
 protected:
  void SetUp() override {
    WorldTest::SetUp();
    write("input.json", R"({
      "Axes": [ { "Name": "Horizontal", "Less": ["A"], "More": ["D", "Right"], "Stick": "leftx" } ],
      "Buttons": [ { "Name": "JumpUp", "Keys": ["Space", "Pad a"] } ] })");
    Frame::Stop();
    StartOptions options;
    options.headless = options.waits = true;
    options.draws = false;
    ASSERT_TRUE(Frame::Start(options));
  }
  std::string phase(size_t finger = 0) {
    const char* names[]{"began", "moved", "held", "ended"};
    return finger < Input::Touches().size() ? names[static_cast<int>(Input::Touches()[finger].phase)] : "none";
  }
};

TEST_F(InputTest, ATouchIsListedFromItsPressToTheFrameOfItsRelease) {
  Events::SetInterfaceTest([](Vec2 p) { return p.x < 200; });
  Inject::Press({100, 300});
  frames(1);
  EXPECT_EQ(phase(), "began");
  EXPECT_TRUE(Input::Touches()[0].overInterface);
  Inject::Move({250, 310});
  Inject::Press({700, 20}, 2);
  frames(1);
  EXPECT_EQ(phase(), "moved");
  EXPECT_NEAR(Input::Touches()[0].moved.x, 150, 0.01f);
  EXPECT_NEAR(Input::Touches()[0].position.y, 310, 0.01f);
  EXPECT_TRUE(Input::Touches()[0].overInterface) << "where it began counts";
  EXPECT_FALSE(Input::Touches()[1].overInterface);
  frames(1);
  EXPECT_EQ(phase(), "held");
  Inject::Release();
  frames(1);
  EXPECT_EQ(phase(), "ended");
  EXPECT_EQ(phase(1), "held");
  Inject::Release(2);
  frames(1);
  EXPECT_EQ(phase(), "ended");
  EXPECT_TRUE(Input::IsTouching());
  frames(1);
  EXPECT_FALSE(Input::IsTouching());
  Events::SetInterfaceTest(nullptr);
}

TEST_F(InputTest, NoTapIsTooShortToBeSeen) {
  for (int i = 0; i < 2; ++i) {  // a double tap between two frames
    Inject::Press({10, 10});
    Inject::Release();
    Inject::HoldKey("Space");
    Inject::ReleaseKey("Space");
  }
  std::string fingers, jumps;
  for (int i = 0; i < 5; ++i) {
    frames(1);
    fingers += phase() + " ";
    jumps += Input::WasPressed("JumpUp") ? "pressed " : Input::WasReleased("JumpUp") ? "released " : "- ";
  }
  EXPECT_EQ(fingers, "began ended began ended none ");
  EXPECT_EQ(jumps, "pressed released pressed released - ");
}

TEST_F(InputTest, KeysAndOnScreenControlsFeedTheSameNames) {
  Inject::HoldKey("D");
  frames(1);
  EXPECT_EQ(Input::Axis("Horizontal"), 1);
  EXPECT_TRUE(Input::IsTouching()) << "a held key counts as touching";
  Inject::ReleaseKey("D");
  frames(1);
  EXPECT_EQ(Input::Axis("Horizontal"), 0);
  EXPECT_TRUE(Input::IsTouching()) << "still, in the frame of its release, so that the player stops";
  frames(1);
  EXPECT_FALSE(Input::IsTouching());
  Input::SetAxis("Horizontal", -0.5f);
  Input::SetHeld("JumpUp", true);
  EXPECT_TRUE(Input::WasPressed("JumpUp"));
  frames(2);
  EXPECT_EQ(Input::Axis("Horizontal"), -0.5f);
  EXPECT_TRUE(Input::IsHeld("JumpUp"));
  EXPECT_FALSE(Input::WasPressed("JumpUp"));
  Input::SetAxis("Horizontal", 0);
  Input::SetHeld("JumpUp", false);
  EXPECT_EQ(Input::Axis("Horizontal"), 0);
  EXPECT_FALSE(Input::IsHeld("JumpUp"));
}

TEST_F(InputTest, NeitherAPadThatLiesAsideNorATremblingFingerCounts) {
  const auto push = [](SDL_JoystickID pad, float way, Uint8 axis = SDL_CONTROLLER_AXIS_LEFTX) {
    SDL_Event event{};
    event.type = SDL_CONTROLLERAXISMOTION;
    event.caxis.which = pad;
    event.caxis.axis = axis;
    event.caxis.value = static_cast<Sint16>(way * SDL_JOYSTICK_AXIS_MAX);
    InputState::Get().Add(event);
  };
  push(1, -1);
  push(2, 0.26f);  // as far as a good stick may rest from its middle
  frames(1);
  EXPECT_EQ(Input::Axis("Horizontal"), -1);
  push(1, 0);
  frames(1);
  EXPECT_EQ(Input::Axis("Horizontal"), 0);

  int pulls = 0;
  for (float way : {0.4f, 0.51f, 0.49f, 0.51f, 0.0f, 0.51f}) {
    push(1, way, SDL_CONTROLLER_AXIS_TRIGGERLEFT);
    frames(1);
    pulls += Input::WasKeyPressed("Pad lefttrigger");
  }
  EXPECT_EQ(pulls, 2);

  SDL_Event gone{};
  gone.type = SDL_CONTROLLERDEVICEREMOVED;
  gone.cdevice.which = 2;
  InputState::Get().Add(gone);
  frames(1);
  EXPECT_TRUE(Input::IsKeyHeld("Pad lefttrigger")) << "on the pad that stays";
}

TEST_F(InputTest, APadThatIsPulledOutHoldsNothingDown) {
  Inject::HoldKey("Pad a");
  Inject::HoldKey("Pad leftx+");
  frames(1);
  EXPECT_TRUE(Input::IsHeld("JumpUp"));
  EXPECT_EQ(Input::Axis("Horizontal"), 1);
  SDL_JoystickDetachVirtual(0);
  frames(2);
  EXPECT_FALSE(Input::IsHeld("JumpUp"));
  EXPECT_EQ(Input::Axis("Horizontal"), 0);
}

TEST_F(InputTest, WhatAListenerKeepsDoesNotReachTheGame) {
  int id = Events::Listen([](const SDL_Event&) { return true; });
  Inject::HoldKey("Space");
  Inject::Press({10, 10});
  frames(1);
  EXPECT_FALSE(Input::IsHeld("JumpUp"));
  EXPECT_EQ(phase(), "none");
  Events::Unlisten(id);
}

TEST_F(InputTest, TapsFindAreasByTheirPlaceInDepth) {
  Ref<Camera> camera = Object::Make("Camera")->Add<Camera>();
  camera->object().SetPosition(Vec3(50, 0, -15));
  auto area = [](const char* name, Vec3 at) {
    Ref<Object> o = Object::Make(name);
    o->SetPosition(at);
    o->Add<PickArea>()->Size = {2, 2};
    return o->Get<PickArea>();
  };
  Ref<PickArea> far = area("Far", {54, 0, 6}), near = area("Near", {52, 0, 0});
  near->object().SetScale(Vec3(-1, 1, 0));
  Vec2 seen = camera->ToScreen({52.8f, 0.5f, 0});
  EXPECT_EQ(PickArea::Under(seen), (std::vector<Ref<PickArea>>{near, far}));
  near->object().Hide();
  EXPECT_EQ(PickArea::Under(seen), std::vector<Ref<PickArea>>{far});
  EXPECT_TRUE(PickArea::Under(camera->ToScreen({47, 0, 0})).empty());
}

TEST_F(InputTest, ATriggerPulledForAMomentCounts) {
  write("input.json", R"({ "Buttons": [ { "Name": "Quick1", "Keys": ["Pad lefttrigger"] } ] })");
  Inject::ReadKeyTable();
  const auto push = [](float way) {
    SDL_Event event{};
    event.type = SDL_CONTROLLERAXISMOTION;
    event.caxis.which = 1;
    event.caxis.axis = SDL_CONTROLLER_AXIS_TRIGGERLEFT;
    event.caxis.value = static_cast<Sint16>(way * SDL_JOYSTICK_AXIS_MAX);
    InputState::Get().Add(event);
  };
  int presses = 0;
  for (int tap = 0; tap < 3; ++tap) {
    for (float way : {0.2f, 0.6f, 1.0f, 0.7f, 0.1f, 0.0f}) push(way);
    for (int i = 0; i < 3; ++i) frames(1), presses += Input::WasPressed("Quick1");
  }
  EXPECT_EQ(presses, 3);
  EXPECT_FALSE(Input::IsHeld("Quick1"));
}

}  // namespace
