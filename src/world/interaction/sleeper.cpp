#include "world/interaction/sleeper.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/input/input.h"
#include "engine/physics/body.h"
#include "hud/player_hud.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(Sleeper, Component) {
  FIELDS(Pointer, Collider, SleepDir, WholeNight)
  METHODS(Select)
}

void Sleeper::Select() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || Sleeped) return;
  Sleeped = true;
  const Vec3 scale = player->object().Scale();
  player->object().SetScale({std::abs(scale.x) * static_cast<float>(SleepDir), scale.y, scale.z});
  player->Rest(2);
  if (WholeNight && Quorvel.HUD) Quorvel.HUD->object().SendUpward("SleepBed", object());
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
  Show(Collider);
  if (const Ref<InteractiveTrigger> trigger = Get<InteractiveTrigger>()) trigger->OnPressAtMe();  // it is taken
  if (Input::Axis("Horizontal") != 0 && !std::exchange(isWaking_, true)) Run(wokeUpDelay());
}

Routine Sleeper::wokeUpDelay() {
  co_await Seconds(0.2f);
  Sleeped = isWaking_ = false;
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) {
    player->SetEnabled(true);
    Show(player->Shadow);
    player->WakeUp();
  }
  co_await Seconds(0.3f);
  Show(Collider, false);
}
