#include "npcs/character/end_talk.h"

#include "core/quorvel.h"
#include "hud/player_hud.h"

void LookAtPlayer() {
  if (Quorvel.HUD) Quorvel.HUD->BackToFocusPlayer();
}
