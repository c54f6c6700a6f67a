#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/quorvel.h"
#include "engine/app.h"
#include "engine/base/log.h"
#include "engine/drawing/painter_frame.h"
#include "engine/objects/scenes.h"
#include "engine/sound/speakers.h"
#include "engine/time/frame.h"
#include "figures.h"
#include "menus/start/quick_start.h"

using bench::Measure;

namespace {
using Timer = std::chrono::steady_clock;
double since(Timer::time_point start) { return std::chrono::duration<double>(Timer::now() - start).count(); }

// The whole game with its screen and a new character in a place, some seconds after it has come there.
struct Visit {
  std::filesystem::path folder = std::filesystem::temp_directory_path() / "quorvel-bench";

  Visit(const std::string& scene, float gameSeconds, bool rains) {
    std::filesystem::remove_all(folder);
    StartOptions options;
    options.scene = scene;
    options.saveFolder = folder.string();
    options.seed = 1;
    options.headless = true;
    App::Start(options);
    QuickStart();
    Scenes::Load(scene);
    for (int i = 0; i < 300; ++i) Frame::Run(true);
    Quorvel.timer->TimeTravel(gameSeconds);
    if (rains) Quorvel.world->StartRain(1000, false);
    for (int i = 0; i < 300; ++i) Frame::Run(i > 240);
    if (!Quorvel.Player()) std::puts("nobody is there");
  }
  ~Visit() {
    App::Stop();
    std::filesystem::remove_all(folder);
  }
};

// The clock's own kinds of time, in the game's seconds after the first morning.
constexpr float kDay = 250, kDusk = 420, kNight = 500;

double picturesASecond(const std::string& scene, float gameSeconds, bool rains) {
  Visit visit(scene, gameSeconds, rains);
  double best = 1;
  for (int round = 0; round < 10; ++round) {
    constexpr int kPictures = 20;
    const auto start = Timer::now();
    for (int i = 0; i < kPictures; ++i) Frame::Run(true);
    Painter::ReadPixels();  // waits until all is drawn
    best = std::min(best, since(start) / kPictures);
  }
  return 1 / best;
}

// A second of the game, so that what is done now and then counts as well; the best of some, for this machine's sake.
double gameFrame(const std::string& scene) {
  Visit visit(scene, kDay, false);
  double best = 1;
  for (int round = 0; round < 10; ++round) {
    constexpr int kFrames = 60;
    double time = 0;
    for (int i = 0; i < kFrames; ++i) {
      const auto start = Timer::now();
      Frame::Run(true);
      time += since(start) - Painter::LastCounts().driverSeconds;
      Painter::ReadPixels();  // so that the next frame needn't wait until this one is drawn
    }
    best = std::min(best, time / kFrames);
  }
  return best * 1000;
}

// The most that the process ever held, with its sound and the drawing processor's own memory.
double memory() {
  setenv("ALSOFT_DRIVERS", "null", 1);
  {
    Visit visit("home", kDusk, true);
    Speakers::Get().Open();
    for (int i = 0; i < 300; ++i) Frame::Run(true);
    Scenes::Load("myhouse");
    for (int i = 0; i < 300; ++i) Frame::Run(true);
  }
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);)
    if (line.starts_with("VmHWM:")) return std::atof(line.c_str() + 6) / 1024;
  return NAN;
}
}  // namespace

static const bool added =
    Measure{"a frame of the game in the house, without the driver", "ms", [] { return gameFrame("myhouse"); }, 1}
        .Add() &&
    Measure{"the same in the yard", "ms", [] { return gameFrame("home"); }, 1}.Add() &&
    Measure{"memory of the running game", "MB", memory, 200}.Add() &&
    Measure{"the house, drawn by the processor", "pictures/s", [] { return picturesASecond("myhouse", kDay, false); },
            60, true}
        .Add() &&
    Measure{"the yard by day", "pictures/s", [] { return picturesASecond("home", kDay, false); }, 60, true}.Add() &&
    Measure{"the yard at dusk, with lamps", "pictures/s", [] { return picturesASecond("home", kDusk, false); }, 60,
            true}
        .Add() &&
    Measure{"the yard on a wet night", "pictures/s", [] { return picturesASecond("home", kNight, true); }, 60, true}
        .Add();
