#pragma once
#include "engine/objects/component.h"
#include "engine/objects/event.h"

// A window of the running game says here, in its data, what it does to the game and when it closes. PlayerHUD asks for
// nothing else, so a new window needs no mention there.
class HudWindow : public Component {
 public:
  bool HoldsGame = true;         // while it is open, the game stands still and the world takes no touches
  bool ClosesWithOthers = true;  // with all others: at a cross, in a talk, on a journey
  Event OnClose;                 // what closing calls; without any, its object is hidden

  static bool IsGameHeld();
  static void CloseAll(const Ref<Object>& screen);  // those below it, also while it is hidden
};
