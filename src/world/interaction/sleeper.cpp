#include "world/interaction/sleeper.h"

#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/data/scenes.h"
#include "engine/input/input.h"
#include "engine/physics/body.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(Sleeper, Component) {
  FIELDS(Pointer, Collider, SleepDir)
  METHODS(Select)
}

void Sleeper::Select() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || Sleeped) return;
  Sleeped = true;
  const Vec3 scale = player->object().Scale();
  player->object().SetScale({std::abs(scale.x) * static_cast<float>(SleepDir), scale.y, scale.z});
  player->SetEnabled(false);
}

void Sleeper::lateFrame() {
  if (!Sleeped) return;
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) hold(*player);
}

void Sleeper::hold(PlayerCharacter& player) {
  Show(player.Shadow, false);
  if (Pointer) player.object().SetPosition(Pointer->Position());
  if (player.riggidBody) player.riggidBody->SetVelocity({});
  if (player.animator) player.animator->SetInt("Rest", 2);
  Show(Collider);
  if (const Ref<InteractiveTrigger> trigger = Get<InteractiveTrigger>()) trigger->OnPressAtMe();  // it is taken
  const bool stirs = Input::Axis("Horizontal") != 0 || (player.Input && std::abs(player.Input->targetAxis) > 0.01f);
  if (stirs && !std::exchange(isWaking_, true)) Run(wokeUpDelay());
}

Routine Sleeper::wokeUpDelay() {
  co_await Seconds(0.2f);
  letGo();
  co_await Seconds(0.3f);
  Show(Collider, false);
}

// Nothing else would ever wake the player.
void Sleeper::disabled() {
  if (Sleeped && !Scenes::Unloading()) letGo();
}

void Sleeper::letGo() {
  Sleeped = isWaking_ = false;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->SetEnabled(true);
  Show(player->Shadow);
  player->WakeUp();
}
