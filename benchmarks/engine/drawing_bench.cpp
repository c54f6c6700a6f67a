#include "engine/app.h"
#include "engine/base/chance.h"
#include "engine/base/root.h"
#include "engine/data/data_files.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/painter.h"
#include "engine/drawing/place.h"
#include "engine/drawing/renderer.h"
#include "engine/drawing/sprite.h"
#include "engine/time/frame.h"
#include "figures.h"

using bench::Measure;

namespace {
// A running engine that draws into a hidden window.
struct Engine {
  Engine() {
    StartOptions options;
    options.headless = true;
    Frame::Start(options);
  }
  ~Engine() { Frame::Stop(); }
};

// What one picture of 5,000 sprites takes: gathering, sorting and writing vertices, without the driver's share.
struct Crowd {
  double milliseconds = 0;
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
  auto draw = [] {
    Renderer::Get().DrawWorld();
    Painter::FinishFrame();
  };
  return {bench::Usual(500, [&] { return bench::OwnFrame(draw); }), Painter::LastCounts().calls};
}
const Crowd& crowd() {
  static const Crowd measured = draw5000Sprites();
  return measured;
}

double drawing(const std::string& place) {
  bench::DrawHere();
  Engine engine;
  Place::Build(ProjectRoot() + "/tests/engine/drawing/places/" + place + ".txt");
  return bench::Usual(100, [] { return bench::TimeOf([] { Frame::Run(true); }); });
}
}  // namespace

static const bool added =
    Measure{"5,000 sprites of 50 pictures, without the driver", "ms", [] { return crowd().milliseconds; }, 1.4}.Add() &&
    Measure{"their draw calls, in mixed order from one sheet", "calls", [] { return double(crowd().calls); }, 1}
        .Add() &&
    Measure{"a full scene by day, drawn by the processor", "ms", [] { return drawing("farm_day"); }, 28}.Add() &&
    Measure{"the same at dusk, with lamps", "ms", [] { return drawing("farm_dusk"); }, 35}.Add();
