#include "world/interaction/ladder.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/physics/body.h"
#include "engine/time/clock.h"

DESCRIBE(Ladder, Component) {
  FIELDS(OtherEnd, Duration)
  METHODS(Select)
}

Routine Ladder::climbing() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const Ref<Body> body = player ? player->riggidBody : nullptr;
  if (!body || !body->Simulated || !OtherEnd) co_return;
  const Vec3 from = player->object().Position(), to = OtherEnd->Position() + Vec3(0, 0.05f);
  body->SetSimulated(false);
  for (float climbed = 0; climbed < Duration;) {
    co_await NextFrame();
    if (!player) co_return;
    climbed += Clock::FrameTime();
    player->object().SetPosition(Lerp(from, to, Ratio(climbed, Duration)));
  }
  body->SetSimulated(true);
  body->SetVelocity({});
}
