#include "characters/looks/swing_arc.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/drawing/sprite.h"

DESCRIBE(SwingArc, Component) { FIELDS(Trace, Height, Ahead) }

void SwingArc::created() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && Trace)
    Trace->Size = {player->MeleeSize.x / Ahead, Height};
}
