#include "world/interaction/sleeper.h"

#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/clock/game_timer.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/texts.h"
#include "engine/data/scenes.h"
#include "engine/drawing/shapes.h"
#include "engine/input/input.h"
#include "engine/physics/body.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(Sleeper, Component) {
  FIELDS(Pointer, Collider, SleepDir)
  METHODS(Select)
}
DESCRIBE(Bedtime, Component) { FIELDS(UpIcon) }
DESCRIBE(WakingHour, Component) { FIELDS(Usual, TooEarly, Awake, Hours) }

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
  if (stirs) GetUp();
}

void Sleeper::GetUp() {
  if (!std::exchange(isWaking_, true)) Run(wokeUpDelay());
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

bool Bedtime::EndsInTheMorning() {
  constexpr float kCockcrow = 3.5f, kNoon = 12;
  const float hour = Quorvel.timer->WakingHour();
  return hour >= kCockcrow && hour < kNoon;
}

void Bedtime::frame() {
  constexpr int64_t kNap = 60;  // game seconds
  const Ref<InteractiveTrigger> sign = Get<InteractiveTrigger>();
  if (!sign || !Quorvel.timer) return;
  const int64_t before = std::exchange(lastSeen_, GameNow());
  if (before > 0 && lastSeen_ - before > kNap) hasSlept_ = true;
  if (!sleepIcon_) sleepIcon_ = sign->Icon;
  sign->Icon = IsOver() ? UpIcon : sleepIcon_;
}

void Bedtime::GetUp() {
  if (const Ref<Sleeper> bed = object().GetUpward<Sleeper>()) bed->GetUp();
}

void WakingHour::frame() {
  const Ref<WorldText> words = Get<WorldText>();
  if (!words || !Quorvel.timer || Hours.empty()) return;
  const Ref<Bedtime> bedtime = object().GetUpward<Bedtime>();
  const std::string& name = Hours[static_cast<size_t>(std::lround(Quorvel.timer->WakingHour())) % Hours.size()];
  const std::string& text = Bedtime::EndsInTheMorning() ? Usual : bedtime && bedtime->IsOver() ? Awake : TooEarly;
  words->Text = Texts::Replace(text, "<HOUR>", name);
}
