#include "world/fishing/gui_fishing.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/input/input.h"
#include "hud/player_hud.h"
#include "hud/widgets/value_bar.h"
#include "world/fishing/fishing_area_active.h"

DESCRIBE(GUIFishing, Component) {
  FIELDS(FightingBar, ButtonHook, ButtonCancel)
  METHODS(Hook, Cancel)
}

void GUIFishing::Hook() {
  if (Area) Area->Hooking();
}

void GUIFishing::Cancel() {
  if (Area) Area->Cancel();
}

void GUIFishing::lateFrame() {
  const bool fights = Area && Area->isFightingFish;  // the spot may have gone with its scene
  Show(ButtonHook, fights);
  Show(ButtonCancel, fights);
  if (FightingBar) FightingBar->object().Show(fights);
  if (!fights) return;
  const bool pulls = Input::WasPressed("Hit") || Input::WasPressed("Pick");  // keys and pads
  if (pulls && !Quorvel.HUD->IsCovered()) Hook();
  if (FightingBar) FightingBar->SetBar(Area->fishPower, Area->fishPowerMax);
  const Ref<PlayerCharacter> angler = Quorvel.Player();
  if (!angler || angler->Status.RestLevel > 0 || !angler->IsAlive) Cancel();
}
