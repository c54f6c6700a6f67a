#include "core/ext/panels.h"

#include "core/quorvel.h"
#include "engine/objects/component.h"
#include "hud/player_hud.h"

bool IsOpen(const AnyRef& panel) {
  auto* shown = dynamic_cast<Component*>(panel.Target());
  return shown && shown->object().IsShown();
}

void Open(const AnyRef& panel, bool on) {
  if (auto* shown = dynamic_cast<Component*>(panel.Target())) shown->object().Show(on);
}

void ClosePanels() {
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
}
