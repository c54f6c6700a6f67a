#pragma once
#include "core/ext/panels.h"

// The two halves of ending a conversation are closing the panels and looking at the player again. Without a HUD, neither
// does anything.
void LookAtPlayer();
inline void EndTalk() {
  ClosePanels();
  LookAtPlayer();
}
