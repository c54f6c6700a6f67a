#include <chrono>
#include <filesystem>

#include "core/game_timer.h"
#include "core/game_world.h"
#include "core/quorvel.h"
#include "engine/app.h"
#include "engine/drawing/painter_frame.h"
#include "engine/objects/scenes.h"
#include "engine/objects/templates.h"
#include "engine/storage/save_store.h"
#include "engine/time/frame.h"
#include "figures.h"

using bench::Measure;

namespace {
using Timer = std::chrono::steady_clock;
double since(Timer::time_point start) { return std::chrono::duration<double>(Timer::now() - start).count(); }

// A place of the game with its light and weather, as it is some seconds after one has come.
struct Visit {
  Visit(const std::string& scene, float gameSeconds, bool rains) {
    Storage::SetFolder((std::filesystem::temp_directory_path() / "quorvel-bench").string());
    StartOptions options;
    options.headless = true;
    Frame::Start(options);
    Quorvel.Reset();
    Object::Copy(Templates::Load("Game/Root"));
    Scenes::Load(scene);
    for (int i = 0; i < 60; ++i) Frame::Run(false);
    Quorvel.IsPlaying = true;
    Quorvel.timer->TimeTravel(gameSeconds);
    if (rains) Quorvel.world->StartRain(1000, false);
    for (int i = 0; i < 300; ++i) Frame::Run(i > 290);
  }
  ~Visit() {
    Frame::Stop();
    Quorvel.Reset();
  }
};

double picturesASecond(const std::string& scene, float gameSeconds, bool rains) {
  Visit visit(scene, gameSeconds, rains);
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

double gameFrame(const std::string& scene) {
  Visit visit(scene, 250, false);
  double best = 1;
  for (int i = 0; i < 200; ++i) {
    const auto start = Timer::now();
    Frame::Run(true);
    best = std::min(best, since(start) - Painter::LastCounts().driverSeconds);
  }
  return best * 1000;
}
}  // namespace

static const bool frame = Measure{.name = "a frame of myhouse with its drawing commands, without the driver",
                                  .unit = "ms",
                                  .measure = [] { return gameFrame("myhouse"); },
                                  .limit = 1}
                              .Add();
static const bool day = Measure{.name = "the yard by day, drawn by the processor",
                                .unit = "pictures/s",
                                .measure = [] { return picturesASecond("home", 250, false); },
                                .limit = 60,
                                .atLeast = true}
                            .Add();
static const bool wetNight = Measure{.name = "the same on a wet night",
                                     .unit = "pictures/s",
                                     .measure = [] { return picturesASecond("home", 500, true); },
                                     .limit = 60,
                                     .atLeast = true}
                                 .Add();
