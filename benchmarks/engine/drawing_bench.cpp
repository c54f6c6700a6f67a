#include <chrono>

#include "engine/app.h"
#include "engine/base/chance.h"
#include "engine/base/root.h"
#include "engine/data/data_files.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/painter.h"
#include "engine/drawing/place.h"
#include "engine/drawing/renderer.h"
#include "engine/drawing/sprite.h"
#include "engine/drawing/window.h"
#include "engine/time/frame.h"
#include "figures.h"

using bench::Measure;

namespace {
using Timer = std::chrono::steady_clock;
double since(Timer::time_point start) { return std::chrono::duration<double>(Timer::now() - start).count(); }

// A running engine that draws into a hidden window.
struct Engine {
  Engine() {
    StartOptions options;
    options.headless = true;
    Frame::Start(options);
  }
  ~Engine() { Frame::Stop(); }
};

// What one picture of 5,000 sprites takes, at the best of many: gathering, sorting and writing vertices, without the
// driver's share.
struct Crowd {
  double milliseconds = 1000;
  int calls = 0;
};
Crowd draw5000Sprites() {
  Engine engine;
  Ref<Object> eye = Object::Make("Camera");
  eye->SetPosition(Vec3{0, 0, -15});
  eye->Add<Camera>();
  std::vector<Picture> pictures;
  for (const std::string& path : DataFiles::Below("pictures/icons"))
    if (path.ends_with(".svg") && pictures.size() < 50)
      pictures.push_back(Picture::Load("icons/" + path.substr(0, path.size() - 4)));
  Chance::Seed(1);
  for (int i = 0; i < 5000; ++i) {
    Ref<Object> o = Object::Make("Thing");
    o->SetPosition(Vec3{Chance::Real(-7, 7), Chance::Real(-4, 4), Chance::Real(0, 2)});
    Ref<Sprite> sprite = o->Add<Sprite>();
    sprite->Image = Chance::Pick(pictures);
    sprite->Order = Chance::Whole(-20, 20);
  }
  Crowd crowd;
  for (int i = 0; i < 60; ++i) {
    const auto start = Timer::now();
    Renderer::Get().DrawWorld();
    Painter::FinishFrame();
    crowd.milliseconds = std::min(crowd.milliseconds, (since(start) - Painter::LastCounts().driverSeconds) * 1000);
    crowd.calls = Painter::LastCounts().calls;
  }
  return crowd;
}
const Crowd& crowd() {
  static const Crowd measured = draw5000Sprites();
  return measured;
}

double picturesASecond(const std::string& place) {
  Engine engine;
  Place::Build(ProjectRoot() + "/tests/engine/drawing/places/" + place + ".txt");
  Frame::Run(true);
  double best = 1;
  for (int round = 0; round < 5; ++round) {
    constexpr int kPictures = 20;
    const auto start = Timer::now();
    for (int i = 0; i < kPictures; ++i) Frame::Run(true);
    Painter::ReadPixels();  // waits until all is drawn
    best = std::min(best, since(start) / kPictures);
  }
  return 1 / best;
}
}  // namespace

static const bool sprites = Measure{.name = "5,000 sprites of 50 pictures, without the driver",
                                    .unit = "ms",
                                    .measure = [] { return crowd().milliseconds; },
                                    .limit = 1}
                                .Add();
static const bool calls = Measure{.name = "their draw calls, in mixed order from one sheet",
                                  .unit = "calls",
                                  .measure = [] { return static_cast<double>(crowd().calls); },
                                  .limit = 1}
                              .Add();
static const bool day = Measure{.name = "a full scene by day, drawn by the processor",
                                .unit = "pictures/s",
                                .measure = [] { return picturesASecond("farm_day"); },
                                .limit = 60,
                                .atLeast = true}
                            .Add();
static const bool dusk = Measure{.name = "the same at dusk, with lamps",
                                 .unit = "pictures/s",
                                 .measure = [] { return picturesASecond("farm_dusk"); },
                                 .limit = 60,
                                 .atLeast = true}
                             .Add();
