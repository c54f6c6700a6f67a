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

Ref<Component> FindByClass(std::string_view className) {
  const ClassTable* table = ClassTable::Find(className);
  return table && !table->Live().empty() ? table->Live().front() : nullptr;
}

void TellAll(std::string_view className, std::string_view method, const Argument& argument) {
  const ClassTable* table = ClassTable::Find(className);
  if (!table) return;
  const std::vector<Ref<Component>> all(table->Live().begin(), table->Live().end());  // some may go meanwhile
  for (const Ref<Component>& one : all)
    if (one) one->Class().Call(*one, method, argument);
}
