#include "hud/feedback/hunger_bubble.h"

#include <cmath>

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"

DESCRIBE(HungerBubble, Component) { FIELDS(Bubble, Seen, Every) }

void HungerBubble::frame() {
  constexpr Vec3 kAboveTheHat{0, 1.1f, 0};
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const bool isHungry = player && player->IsAlive && Quorvel.IsPlayerLoaded && player->Status.Food < 1;
  hungryFor_ = isHungry ? hungryFor_ + GameFrameTime() : 0;
  Show(Bubble, hungryFor_ > 0 && Quorvel.TimeScale > 0 && std::fmod(hungryFor_, Every) < Seen);
  if (IsShown(Bubble) && Quorvel.HUD)
    Bubble->Need<UiRect>()->At = Quorvel.HUD->GetWorldSpaceUIposition(player->object().Position() + kAboveTheHat);
}
