#include <cstdlib>
#include <fstream>
#include <map>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/data/scenes.h"
#include "engine/drawing/painter_frame.h"
#include "engine/input/inject.h"
#include "engine/objects/find.h"
#include "engine/sound/speakers.h"
#include "engine/time/frame.h"
#include "figures.h"
#include "visit.h"
#include "world/interaction/teleport_on_press.h"
#include "world/scene/view_borders.h"

using bench::Measure;

namespace {

constexpr float kMorning = 7, kDay = 11, kDusk = 18, kNight = 21;  // hours

double drawing(const std::string& scene, float hour, bool rains) {
  bench::DrawHere();
  Visit visit(scene, hour, rains);
  return bench::Usual(100, [] { return bench::TimeOf([] { Frame::Run(true); }); });
}

double gameFrame(const std::string& scene) {
  Visit visit(scene, kDay, false);
  return bench::MeanFrame(1800);
}

// A minute of walking up and down and striking, with all that the place does meanwhile. Of three the quietest counts.
double longestFrameOfPlay(const std::string& scene) {
  Visit visit(scene, kDay, false);
  Quorvel.Player()->Immortal = true;
  double best = 1000;
  for (int round = 0; round < 3; ++round) {
    double longest = 0;
    for (const char* key : {"D", "A"}) {
      Inject::HoldKey(key);
      for (int i = 0; i < 1800; ++i) {
        if (i % 300 == 0) Inject::HoldKey("J");
        if (i % 300 == 30) Inject::ReleaseKey("J");
        longest = std::max(longest, bench::OwnFrame());
      }
      Inject::ReleaseKey(key);
    }
    best = std::min(best, longest);
  }
  return best;
}

std::vector<std::string> placesWithDoors() {
  std::vector<std::string> places;
  for (const std::string& scene : Scenes::List()) {
    bool hasDoor = false;
    Scenes::Inspect(scene, [&](const Object& top) { hasDoor |= bool(top.GetBelow<TeleportOnPress>()); });
    if (hasDoor) places.push_back(scene);
  }
  return places;
}

// Runs `frame` until the player has been there for a while.
void travel(const std::string& scene, const std::function<void(int number)>& frame) {
  Quorvel.playerManager->Teleport(scene, 0, "");
  for (int i = 0, after = 0; after < 150; after += !Quorvel.playerManager->IsTravelling()) frame(i++);
  if (Quorvel.Player()) Quorvel.Player()->Immortal = true;
}

// How many times a picture fills the screen, on a way through the present place.
double screensOnTheWay() {
  constexpr int kStops = 5;
  const Ref<ViewBorders> borders = Find::First<ViewBorders>();
  double sum = 0;
  for (int stop = 0; stop < kStops; ++stop) {
    const float share = (static_cast<float>(stop) + 0.5f) / kStops;
    if (borders && Quorvel.Player())
      Quorvel.Player()->object().SetPosition(Vec2{Lerp(borders->Left, borders->Right, share), 5});
    for (int i = 0; i < 40; ++i) Frame::Run(i > 20);
    sum += Painter::LastCounts().screens;
  }
  return sum / kStops;
}

// The same in the place where that is most; a phone pays for it in warmth.
double screensOfFullestPlace(float hour) {
  Visit visit("home", kMorning, false);
  Painter::MeasureScreens(true);
  double most = 0;
  for (const std::string& scene : placesWithDoors()) {
    travel(scene, [](int) { Frame::Run(false); });
    GoOnTo(hour);
    for (int i = 0; i < 240; ++i) Frame::Run(false);  // until the notices of the arrival are gone
    const double screens = screensOnTheWay();
    std::printf("%s %.2f\n", scene.c_str(), screens);
    most = std::max(most, screens);
  }
  return most;
}

void lookAtAllOfIt() {
  const Ref<ViewBorders> borders = Find::First<ViewBorders>();
  if (!borders || !Quorvel.Player()) return;
  for (float x = borders->Left + 8; x < borders->Right - 8; x += 10) {
    Quorvel.Player()->object().SetPosition(Vec2{x, 5});
    for (int i = 0; i < 8; ++i) Frame::Run(i > 3);
  }
}

// The game's own work. Of three journeys to a place the quietest counts, for this machine's sake.
double longestFrameOfChange() {
  Visit visit("home", kDay, false);
  std::map<std::string, double> quietest;
  for (int round = 0; round < 3; ++round)
    for (const std::string& scene : placesWithDoors()) {
      double longest = 0;
      travel(scene, [&](int) { longest = std::max(longest, bench::TimeOf([] { Frame::Run(false); })); });
      quietest[scene] = round == 0 ? longest : std::min(quietest[scene], longest);
    }
  return std::ranges::max_element(quietest, {}, &std::pair<const std::string, double>::second)->second;
}

// The most that the process ever held, with its sound and the drawing processor's own memory.
double memory() {
  setenv("ALSOFT_DRIVERS", "null", 1);
  unsetenv("LP_NO_RAST");
  {
    Visit visit("home", kDusk, true);
    Speakers::Get().Open();
    for (const std::string& scene : placesWithDoors()) {
      travel(scene, [](int frame) { Frame::Run(frame % 12 == 0); });
      lookAtAllOfIt();
    }
  }
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);)
    if (line.starts_with("VmHWM:")) return std::atof(line.c_str() + 6) / 1024;
  return INFINITY;
}
}  // namespace

static const bool added =
    Measure{"a frame of the game in the house, without the driver", "ms", [] { return gameFrame("myhouse"); }, 0.5}
        .Add() &&
    Measure{"the same in the yard", "ms", [] { return gameFrame("home"); }, 1}.Add() &&
    Measure{"the same in the village, with its people", "ms", [] { return gameFrame("village"); }, 2}.Add() &&
    Measure{"the longest frame of a minute of play there", "ms", [] { return longestFrameOfPlay("village"); }, 9}
        .Add() &&
    Measure{"longest frame of any change of place", "ms", longestFrameOfChange, 10}.Add() &&
    Measure{"memory after a tour through all places", "MB", memory, 210}.Add() &&
    Measure{"what a picture of the fullest place fills by day", "screens", [] { return screensOfFullestPlace(kDay); },
            2.2}
        .Add() &&
    Measure{"the same at night", "screens", [] { return screensOfFullestPlace(kNight); }, 2.8}.Add() &&
    Measure{"the village by day", "ms", [] { return drawing("village", kDay, false); }, 34}.Add() &&
    Measure{"the deep wood at night", "ms", [] { return drawing("deepwood", kNight, false); }, 36}.Add() &&
    Measure{"the house, drawn by the processor", "ms", [] { return drawing("myhouse", kDay, false); }, 32}.Add() &&
    Measure{"the yard by day", "ms", [] { return drawing("home", kDay, false); }, 31}.Add() &&
    Measure{"the yard at dusk, with lamps", "ms", [] { return drawing("home", kDusk, false); }, 35}.Add() &&
    Measure{"the yard on a wet night", "ms", [] { return drawing("home", kNight, true); }, 37}.Add();
