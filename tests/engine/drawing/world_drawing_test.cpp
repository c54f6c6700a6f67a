#include <SDL_image.h>

#include "engine/base/root.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/draw_list.h"
#include "engine/drawing/mist.h"
#include "engine/drawing/painter_frame.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/place.h"
#include "engine/world_test.h"

// A world that is really drawn, into a hidden window.
class WorldDrawing : public WorldTest {
 protected:
  WorldDrawing() : WorldTest(true) {}
  void TearDown() override {
    Darkness::Set(Colors::White);
    WorldTest::TearDown();
  }
  static Ref<Camera> addCamera() {
    Ref<Object> eye = Object::Make("Camera");
    eye->SetPosition(Vec3{0, 0, -15});
    return eye->Add<Camera>();
  }
  // A square of one colour, a world unit wide, around its place.
  static Ref<Sprite> addSquare(Vec3 at, Color color, Ref<Object> parent = {}) {
    static const unsigned char white[4] = {255, 255, 255, 255};
    Ref<Object> o = Object::Make("Square", parent);
    o->SetPosition(at);
    Ref<Sprite> sprite = o->Add<Sprite>();
    sprite->Image = Picture::FromPixels("white", 1, 1, white);
    sprite->Size = {1, 1};
    sprite->Tint = color;
    return sprite;
  }
  // The colour of the world at some points, as letters.
  static std::string colorsAt(const std::vector<Vec2>& points) {
    Frame::Run(true);
    const std::vector<unsigned char> pixels = Painter::ReadPixels();
    std::string seen;
    for (Vec2 p : points) {
      const Vec2 at = Camera::Main()->ToScreen(p);
      const unsigned char* c = &pixels[(static_cast<size_t>(720 - at.y) * 1280 + static_cast<size_t>(at.x)) * 4];
      seen += c[0] > 150 && c[1] < 100 && c[2] < 100   ? 'R'
              : c[1] > 150 && c[0] < 100               ? 'G'
              : c[2] > 150 && c[0] < 100 && c[1] < 100 ? 'B'
                                                       : '.';
    }
    return seen;
  }
};

TEST_F(WorldDrawing, LayersThenOrderThenDepthThenAge) {
  addCamera();
  addSquare({0, 0, 0}, Colors::Red);
  addSquare({0.2f, 0, 0}, Colors::Green);  // younger: in front
  addSquare({2, 0, 1}, Colors::Red);
  addSquare({2, 0, 0}, Colors::Green);  // nearer: in front
  addSquare({4, 0, 0}, Colors::Red)->Order = 1;
  addSquare({4, 0, -1}, Colors::Green);
  addSquare({-2, 0, 0}, Colors::Red)->Sorting = SortingLayer::Front;
  addSquare({-2, 0, 0}, Colors::Green)->Order = 30000;
  EXPECT_EQ(colorsAt({{-0.4f, 0}, {0, 0}, {2, 0}, {4, 0}, {-2, 0}}), "RGGRR");
}

TEST_F(WorldDrawing, GroupsAreOneThingAndMasksCutOnlyTheirOwn) {
  addCamera();
  Ref<Object> figure = Object::Make("Figure");
  figure->Add<SortingGroup>()->Order = 1;
  addSquare({0, 0, 0}, Colors::Red, figure)->Order = -5;
  addSquare({0, 0, 0}, Colors::Green)->Order = 0;
  EXPECT_EQ(colorsAt({{0, 0}}), "R") << "the group's order counts, not its part's";
  addSquare({-3, 0, 0}, Colors::Red, figure)->Sorting = SortingLayer::Effects;
  addSquare({-3, 0, 0}, Colors::Green)->Sorting = SortingLayer::Front;
  EXPECT_EQ(colorsAt({{-3, 0}}), "R") << "an effect on it lies over everything";

  Ref<Sprite> inside = addSquare({3, 0, 0}, Colors::Red, figure);
  inside->Mask = Masking::Inside;
  Ref<Sprite> outside = addSquare({3, 0, 0}, Colors::Green, figure);
  outside->Mask = Masking::Outside;
  Ref<Object> mask = Object::Make("Mask", figure);
  mask->SetPosition(Vec3{3, 0, 0});
  mask->SetScale(50);  // its picture is a hundredth of a unit wide
  mask->Add<SpriteMask>()->Image = inside->Image;
  Ref<Sprite> stranger = addSquare({5, 0, 0}, Colors::Blue);
  stranger->Mask = Masking::Inside;
  EXPECT_EQ(colorsAt({{3.1f, 0.1f}, {3.4f, 0.1f}, {5, 0}}), "RG.");
}

TEST_F(WorldDrawing, WhatIsWhollyHiddenIsLeftOut) {
  const Ref<Sprite> square = addSquare({}, Colors::White);
  WorldView view;
  view.size = {1280, 720};
  DrawList list;  // the two just fill it
  list.Begin(view, false);
  for (float depth : {1.0f, 0.0f}) {
    Painter::Vertex* corner = list.Add(*square, Colors::White, depth, 0, 1);
    for (Vec2 at : {Vec2{0, 0}, Vec2{1280, 0}, Vec2{1280, 720}, Vec2{0, 720}}) (corner++)->at = at;
  }
  list.AddSolid({{}, view.size});
  list.Sort();
  Painter::FinishFrame();
  list.DrawLayers(SortingLayer::Sky, SortingLayer::UI);
  Painter::FinishFrame();
  EXPECT_EQ(Painter::LastCounts().quads, 1);
}

TEST_F(WorldDrawing, MistTintsWhatLiesBehindIt) {
  addCamera();
  Ref<Object> mist = Object::Make("Mist");
  mist->Add<Mist>()->Tint = Colors::Blue;
  for (float y : {0.0f, 2.0f}) addSquare({0, y, 0}, Colors::Red)->Sorting = SortingLayer::Sky;
  addSquare({2, 0, 0}, Colors::Red);
  Ref<Sprite> light = addSquare({4, 0, 0}, Colors::Red);
  light->Sorting = SortingLayer::Sky;
  light->Look = Paint::Add;
  EXPECT_EQ(colorsAt({{0, 0.1f}, {0, 2}, {2, 0}, {4, 0.1f}}), "BRR.") << "light that is added brings no mist along";
}

TEST_F(WorldDrawing, TheNightShowsEveryChangeOfItsLamps) {
  addCamera();
  for (float x : {0.0f, 5.0f}) addSquare({x, 0, 0}, Colors::Red);
  Darkness::Set(Colors::Black);
  const Ref<Light> lamp = Object::Make("Lamp")->Add<Light>();
  lamp->Tint = Colors::White;
  const auto squares = [] { return colorsAt({{0, 0}, {5, 0}}); };
  EXPECT_EQ(squares(), "R.");
  lamp->object().SetPosition(Vec3{5, 0, 0});
  EXPECT_EQ(squares(), ".R");
  lamp->Intensity = 0;
  EXPECT_EQ(squares(), "..");
  Darkness::Set(Colors::White);
  EXPECT_EQ(squares(), "RR");
}

TEST_F(WorldDrawing, CamerasTellWhereThingsAre) {
  Ref<Camera> camera = addCamera();
  EXPECT_NEAR(camera->HalfHeight(), 4.5f, 0.01f);
  EXPECT_NEAR(camera->HalfWidth(), 8, 0.01f);
  const Vec2 screen = camera->ToScreen({8, -4.5f, 0});
  EXPECT_NEAR(screen.x, 1280, 1);
  EXPECT_NEAR(screen.y, 0, 1);
  camera->object().SetPosition(Vec3{3, 1, -20});
  for (float depth : {-3.0f, 0.0f, 12.0f}) {
    const Vec3 there{2, -3, depth};
    EXPECT_LT(Distance(camera->ToWorld(camera->ToScreen(there), depth), there), 0.001f);
  }
}

TEST_F(WorldDrawing, ACameraDrawsAPictureOfSomeLayers) {
  addCamera();
  addSquare({0, 0, 0}, Colors::Red);
  Ref<Sprite> model = addSquare({0, 0, 0}, Colors::Green);
  model->object().SetLayer(20);
  Ref<Camera> portrait = addCamera();
  portrait->Width = portrait->Height = 64;
  portrait->OnlyLayers = {20};
  Frame::Run(true);
  Ref<Sprite> shown = addSquare({3, 0, 0}, Colors::White);
  shown->Image = portrait->Drawing();
  EXPECT_EQ(shown->Image.Size(), Vec2(64, 64));
  EXPECT_EQ(colorsAt({{3, 0.02f}}), "G");
}

class Watcher : public Component {
 public:
  std::string Told;
  void seen() override { Told += "+"; }
  void unseen() override { Told += "-"; }
};
DESCRIBE(Watcher, Component) {}

TEST_F(WorldDrawing, ComponentsHearWhenTheyComeIntoView) {
  addCamera();
  Ref<Sprite> sprite = addSquare({30, 0, 0}, Colors::Red);
  Ref<Watcher> watcher = sprite->object().Add<Watcher>();
  frames(2);
  EXPECT_EQ(watcher->Told, "");
  for (float x : {0.0f, 1.0f, -30.0f, 2.0f}) {
    sprite->object().SetPosition(Vec2{x, 0});
    frames(1);
  }
  EXPECT_EQ(watcher->Told, "+-+");
}

// Brings something red in the middle of a frame, which finds its place in its first steps.
class GoesRight : public Component {
 public:
  void started() override { object().SetPosition(Vec2{2, 0}); }
  void lateFrame() override { object().SetPosition(Vec2{4, 0}); }
};
DESCRIBE(GoesRight, Component) {}
class Bringer : public Component {
 public:
  std::function<void()> Bring;
  void lateFrame() override {
    if (Bring) std::exchange(Bring, {})();
  }
};
DESCRIBE(Bringer, Component) {}

TEST_F(WorldDrawing, WhatIsNewIsSeenAtOnceWhereItBelongs) {
  addCamera();
  const std::vector<Vec2> places = {{0, 0}, {2, 0}, {4, 0}, {4, 1}};
  Object::Make("Bringer")->Add<Bringer>()->Bring = [] {
    Ref<Object> top = Object::Make("Top");
    top->Hide();
    top->Add<GoesRight>();
    addSquare({0, 0, 0}, Colors::Red, top);
    top->Show();
    addSquare({0, 1, 0}, Colors::Red, top);
  };
  EXPECT_EQ(colorsAt(places), "..RR");
}

TEST_F(WorldDrawing, ParticlesFlyAndAreGoneWithTheirThing) {
  addCamera();
  Ref<Object> owner = Object::Make("Owner"), smoke = Object::Make("Smoke", owner);
  Ref<Particles> particles = smoke->Add<Particles>();
  particles->Rate = 60;
  particles->Life = {0.5f, 0.5f};
  frames(60);
  EXPECT_NEAR(particles->Count(), 30, 2);
  particles->DetachAndFade();
  owner->Destroy();
  frames(20);
  ASSERT_TRUE(particles);
  EXPECT_GT(particles->Count(), 0);
  frames(20);
  EXPECT_FALSE(particles) << "the last one took the object along";
}

// The same places as the art shows them, small enough that the edges' softness doesn't count.
TEST_F(WorldDrawing, PlacesLookAsTheyWereDrawn) {
  const std::string folder = ProjectRoot() + "/tests/engine/drawing/places/";
  for (const std::string place : {"farm_day", "farm_dusk"}) {
    Place::Build(folder + place + ".txt");
    Frame::Run(true);
    const std::vector<unsigned char> drawn = Painter::ReadPixels();
    SDL_Surface* wanted = IMG_Load((folder + place + ".png").c_str());
    ASSERT_TRUE(wanted && wanted->w == 320 && wanted->h == 180 && wanted->format->BytesPerPixel == 3);
    double sum = 0;
    int wrong = 0;
    for (int y = 0; y < 180; ++y)
      for (int x = 0; x < 320 * 3; ++x) {
        int all = 0;
        for (int i = 0; i < 16; ++i)
          all += drawn[static_cast<size_t>(((y * 4 + i / 4) * 1280 + x / 3 * 4 + i % 4) * 4 + x % 3)];
        const int off = std::abs(all / 16 - static_cast<const uint8_t*>(wanted->pixels)[y * wanted->pitch + x]);
        sum += off;
        wrong += off > 25;
      }
    SDL_FreeSurface(wanted);
    EXPECT_LT(sum / (320 * 180 * 3), 1.2) << place;  // 1.03 with Mesa on ARM
    EXPECT_LT(wrong, 300) << place;
    for (const Ref<Object>& root : Find::Roots()) root->Destroy();
    frames(1);
  }
}
