#include <filesystem>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/app.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "engine/drawing/painter_frame.h"
#include "engine/time/frame.h"
#include "figures.h"
#include "menus/start/quick_start.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"

namespace {
constexpr float kEndlessHealth = 1e7f;

void bring(const char* path, int count, float reach) {
  const Vec3 middle = Quorvel.Player()->object().Position();
  for (int i = 0; i < count; ++i) {
    const float aside = reach * (2 * static_cast<float>(i) / static_cast<float>(count) - 1);
    const Ref<NPCCharacter> fighter =
        Object::Copy(Templates::Load(path), middle + Vec3(aside, 0.1f))->Get<NPCCharacter>();
    fighter->HealthPoint = fighter->HealthPointMax = kEndlessHealth;
    if (fighter->IsPlayerTeam) fighter->Get<AIController>()->SetLeader(Quorvel.Player()->object());
  }
}

// Milliseconds a frame, without the driver.
double fightFrame(int crowd) {
  StartOptions options;
  options.scene = "skillfield";
  options.saveFolder = (std::filesystem::temp_directory_path() / "quorvel-fight-bench").string();
  options.seed = 1;
  options.headless = true;
  App::Start(options);
  QuickStart();
  Scenes::Load(options.scene);
  for (int i = 0; i < 480; ++i) Frame::Run(false);
  Quorvel.Player()->Immortal = true;
  Quorvel.Player()->object().SetPosition(Vec2(28, 0.1f));
  bring("NPCS/PIRATE", 20 * crowd, 7);
  bring("NPCS/SKL_FB", 7 * crowd, 3);

  for (int i = 0; i < 90; ++i) Frame::Run(true);  // they close in
  const double time = bench::MeanFrame(900);
  App::Stop();
  std::filesystem::remove_all(options.saveFolder);
  return time;
}
}  // namespace

static const bool added =
    bench::Measure{"a frame of 20 creatures fighting the player and 7 followers", "ms", [] { return fightFrame(1); },
                   1.5}
        .Add() &&
    bench::Measure{"a fight of four times as many", "times", [] { return fightFrame(4) / fightFrame(1); }, 6}.Add();
