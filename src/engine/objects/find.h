#pragma once
#include <string_view>
#include <vector>

#include "engine/objects/class_table.h"
#include "engine/objects/object.h"

// Searches among the objects of the running world, oldest first; templates are never found. They cost by what they
// find, so they can run every frame, and their lists stay good while things come and go.
namespace Find {
inline const std::vector<Component*>& ActiveOf(const ClassTable& table) { return table.Live(); }
std::vector<Component*> AllOf(const ClassTable& table);  // hidden ones too: walks the world
std::vector<Ref<Component>> Everything();                // every enabled component of the active objects

template <class T>
std::vector<Ref<T>> All() {  // of a class and its subclasses: enabled components of active objects
  std::vector<Ref<T>> refs;
  refs.reserve(ActiveOf(ClassOf<T>()).size());
  for (Component* c : ActiveOf(ClassOf<T>())) refs.push_back(Ref<T>(static_cast<T*>(c)));
  return refs;
}
template <class T>
std::vector<Ref<T>> AllWithHidden() {
  std::vector<Ref<T>> refs;
  for (Component* c : AllOf(ClassOf<T>())) refs.push_back(Ref<T>(static_cast<T*>(c)));
  return refs;
}
template <class T>
Ref<T> First() {
  const std::vector<Component*>& all = ActiveOf(ClassOf<T>());
  return all.empty() ? nullptr : static_cast<T*>(all.front());
}

std::vector<Ref<Object>> Tagged(std::string_view tag);
Ref<Object> FirstTagged(std::string_view tag);
Ref<Object> Named(std::string_view name);  // the first active one
Ref<Object> NamedWithHidden(std::string_view name);
std::vector<Ref<Object>> Roots();  // all objects at the top, hidden ones too
}  // namespace Find
