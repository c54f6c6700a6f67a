#include "quests/unasked.h"

#include "core/quorvel.h"
#include "hud/player_hud.h"

bool Unasked::CanSpeakNow() {
  return MaySpeak && !Reply.IsRunning() && Quorvel.IsPlayerLoaded() && Quorvel.IsPlayable && Quorvel.HUD &&
         !Quorvel.HUD->IsDialogOpenned();
}
