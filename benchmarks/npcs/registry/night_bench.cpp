#include <algorithm>
#include <filesystem>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "engine/app.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "engine/time/frame.h"
#include "figures.h"
#include "menus/start/quick_start.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"

namespace {
void keepAHerd(int animals) {
  constexpr const char* kKinds[] = {"NPCS/CHICK", "NPCS/KIDCHICK", "NPCS/COW", "NPCS/FPIG"};
  for (int i = 0; i < animals; ++i) {
    const Ref<Object> animal = Object::Copy(Templates::Load(kKinds[i % 4]), Vec3(42 + 0.3f * static_cast<float>(i), 3));
    Quorvel.npcManger->AddNPC(animal->Get<NPCCharacter>(), "home", "");
  }
}

// From lying down until the animals stand there again and the hens have laid.
double longestFrameOfANight() {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "quorvel-night-bench";
  std::filesystem::remove_all(folder);
  StartOptions options;
  options.scene = "home";
  options.saveFolder = folder.string();
  options.seed = 1;
  options.headless = true;
  App::Start(options);
  QuickStart();
  Scenes::Load(options.scene);
  for (int i = 0; i < 500; ++i) Frame::Run(false);
  keepAHerd(100);
  for (int i = 0; i < 120; ++i) Frame::Run(false);

  double longest = 0;
  for (int frame = 0; frame < 600; ++frame)
    longest = std::max(longest, bench::TimeOf([&] {
                         if (frame == 0) {
                           Quorvel.Player()->GetSleep();
                           Quorvel.timer->NextDay();
                         }
                         Frame::Run(false);
                       }));
  App::Stop();
  std::filesystem::remove_all(folder);
  return longest;
}
}  // namespace

static const bool nightIsAdded =
    bench::Measure{"the longest frame of a night with 100 animals", "ms", longestFrameOfANight, 6.5}.Add();
