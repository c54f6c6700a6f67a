#pragma once
#include <cmath>
#include <filesystem>

#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/quorvel.h"
#include "engine/app.h"
#include "engine/data/scenes.h"
#include "engine/pictures/sheets.h"
#include "engine/time/frame.h"
#include "menus/start/quick_start.h"

// The clock goes on to an hour of the day.
inline void GoOnTo(float hour) {
  const float ahead = hour - Quorvel.timer->WorldDate.Hour();
  if (std::abs(ahead) < 1) return;  // it is about that hour
  Quorvel.timer->TimeTravel((ahead < 0 ? ahead + 24 : ahead) / 24 * Quorvel.timer->SecPerDay);
}

// The whole game with its screen and a new character in a place, some seconds after it has come there.
struct Visit {
  std::filesystem::path folder = std::filesystem::temp_directory_path() / "quorvel-bench";

  Visit(const std::string& scene, float hour, bool rains) {
    std::filesystem::remove_all(folder);
    StartOptions options;
    options.scene = scene;
    options.saveFolder = folder.string();
    options.seed = 1;
    options.headless = true;
    App::Start(options);
    Sheets::Start(false);  // as in a window: large pictures come when they are read
    QuickStart();
    Quorvel.world->raindayCalled = false;  // by chance it would rain, or just have rained
    for (MonthPreset& month : Quorvel.timer->WorldDate.Preset) month.RainRate = -1;
    Scenes::Load(scene);
    for (int i = 0; i < 300; ++i) Frame::Run(i > 290);
    GoOnTo(hour);
    if (rains) Quorvel.world->StartRain(1000, false);
    for (int i = 0; i < 300; ++i) Frame::Run(i > 280);
    if (!Quorvel.Player()) std::puts("nobody is there");
  }
  ~Visit() {
    App::Stop();
    std::filesystem::remove_all(folder);
  }
};
