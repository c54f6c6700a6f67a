#include "core/ext/tell.h"

#include "engine/objects/component.h"

bool Tell(const AnyRef& component, std::string_view message, const Argument& argument) {
  auto* told = dynamic_cast<Component*>(component.Target());
  return told && told->object().Send(message, argument);
}

bool IsOpen(const AnyRef& panel) {
  auto* shown = dynamic_cast<Component*>(panel.Target());
  return shown && shown->object().IsShown();
}

void Open(const AnyRef& panel, bool on) {
  if (auto* shown = dynamic_cast<Component*>(panel.Target())) shown->object().Show(on);
}
