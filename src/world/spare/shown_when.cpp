#include "world/spare/shown_when.h"

#include "core/clock/game_timer.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "devtools/debug_gui.h"
#include "quests/log/player_quests_manager.h"
#include "world/scene/shown_when.h"

DESCRIBE(ShowIfCheated, Component) { FIELDS(Objects) }
DESCRIBE(ShowIfHasBlood, Component) {}
DESCRIBE(EnableGroupDelay, Component) { FIELDS(Objects, Enable, Delay) }

void ShowIfCheated::frame() { ShowAll(Objects, Quorvel.Cheated); }

void ShowIfHasBlood::enabled() {
  if (!Quorvel.HasBlood) object().Hide();
}

void EnableGroupDelay::started() {
  Actived = false;
  Run(Later(Delay, [this] {
    ShowAll(Objects, Enable);
    Actived = true;
  }));
}
