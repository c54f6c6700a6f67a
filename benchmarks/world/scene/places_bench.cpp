#include <cstdlib>
#include <fstream>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/app.h"
#include "engine/base/log.h"
#include "engine/drawing/painter_frame.h"
#include "engine/objects/find.h"
#include "engine/objects/scenes.h"
#include "engine/sound/speakers.h"
#include "engine/time/frame.h"
#include "figures.h"
#include "visit.h"
#include "world/interaction/teleport_on_press.h"
#include "world/scene/view_borders.h"

using bench::Measure;

namespace {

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
  double best = 1000;
  for (int round = 0; round < 10; ++round) {
    constexpr int kFrames = 60;
    double time = 0;
    for (int i = 0; i < kFrames; ++i) time += bench::OwnFrame();
    best = std::min(best, time / kFrames);
  }
  return best;
}

// Through every place by its own way in, with a look at all of it.
void tour(const std::function<void(double seconds)>& frameOfChange) {
  for (const std::string& scene : Scenes::List()) {
    bool hasDoor = false;
    Scenes::Inspect(scene, [&](const Object& top) { hasDoor |= bool(top.GetBelow<TeleportOnPress>()); });
    if (!hasDoor) continue;
    Quorvel.playerManager->Teleport(scene, 0, "");
    for (int after = 0; after < 150; after += !Quorvel.playerManager->IsTravelling()) {
      const double start = Painter::ProcessorSeconds();
      Frame::Run(false);
      frameOfChange(Painter::ProcessorSeconds() - start);
    }
    const Ref<ViewBorders> borders = Find::First<ViewBorders>();
    if (!borders || !Quorvel.Player()) continue;
    Quorvel.Player()->Immortal = true;
    for (float x = borders->Left + 8; x < borders->Right - 8; x += 10) {
      Quorvel.Player()->object().SetPosition(Vec2{x, 5});
      for (int i = 0; i < 8; ++i) Frame::Run(i > 5);
    }
  }
}

// The game's own work. Of three tours the quietest counts, for this machine's sake.
double longestFrameOfChange() {
  Visit visit("home", kDay, false);
  double best = 1;
  for (int round = 0; round < 3; ++round) {
    double longest = 0;
    tour([&](double seconds) { longest = std::max(longest, seconds); });
    best = std::min(best, longest);
  }
  return best * 1000;
}

// The most that the process ever held, with its sound and the drawing processor's own memory.
double memory() {
  setenv("ALSOFT_DRIVERS", "null", 1);
  {
    Visit visit("home", kDusk, true);
    Speakers::Get().Open();
    tour([](double) {});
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
    Measure{"the same in the village, with its people", "ms", [] { return gameFrame("village"); }, 2}.Add() &&
    Measure{"longest frame of any change of place", "ms", longestFrameOfChange, 8}.Add() &&
    Measure{"memory after a tour through all places", "MB", memory, 200}.Add() &&
    Measure{"the village by day", "pictures/s", [] { return picturesASecond("village", kDay, false); }, 60, true}
        .Add() &&
    Measure{"the deep wood at night", "pictures/s", [] { return picturesASecond("deepwood", kNight, false); }, 60, true}
        .Add() &&
    Measure{"the house, drawn by the processor", "pictures/s", [] { return picturesASecond("myhouse", kDay, false); },
            60, true}
        .Add() &&
    Measure{"the yard by day", "pictures/s", [] { return picturesASecond("home", kDay, false); }, 60, true}.Add() &&
    Measure{"the yard at dusk, with lamps", "pictures/s", [] { return picturesASecond("home", kDusk, false); }, 60,
            true}
        .Add() &&
    Measure{"the yard on a wet night", "pictures/s", [] { return picturesASecond("home", kNight, true); }, 60, true}
        .Add();
