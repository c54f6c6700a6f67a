#pragma once

// The two halves of ending a conversation, and both together. All are silent without a HUD.
void ClosePanels();
void LookAtPlayer();
inline void EndTalk() {
  ClosePanels();
  LookAtPlayer();
}
