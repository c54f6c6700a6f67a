#include "hud/panels/hud_window.h"

#include <algorithm>

#include "engine/objects/find.h"

DESCRIBE(HudWindow, Component) { FIELDS(HoldsGame, ClosesWithOthers, OnClose) }

bool HudWindow::IsGameHeld() {
  return std::ranges::any_of(Find::ActiveOf(ClassOf<HudWindow>()),
                             [](const Component* window) { return static_cast<const HudWindow*>(window)->HoldsGame; });
}

void HudWindow::CloseAll(const Ref<Object>& screen) {
  if (!screen) return;
  for (const Ref<HudWindow>& window : screen->GetAllBelow<HudWindow>()) {
    if (!window || !window->ClosesWithOthers || !window->object().IsShown()) continue;
    if (window->OnClose.IsEmpty())
      window->object().Hide();
    else
      window->OnClose.Call();
  }
}
