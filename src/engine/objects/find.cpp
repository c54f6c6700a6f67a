#include "engine/objects/find.h"

#include "engine/objects/interned.h"
#include "engine/objects/world.h"

static void walk(const std::vector<Ref<Object>>& objects, auto&& visit) {
  for (const Ref<Object>& o : objects) {
    visit(*o);
    walk(o->Children(), visit);
  }
}

std::vector<Component*> Find::AllOf(const ClassTable& table) {
  std::vector<Component*> found;
  walk(Roots(), [&](Object& o) {
    for (const Ref<Component>& c : o.Components())
      if (c->Class().Is(table)) found.push_back(c.get());
  });
  return found;
}

std::vector<Ref<Component>> Find::Everything() {
  std::vector<Ref<Component>> all;
  for (const ClassTable* table : ClassTable::All())
    if (!table->Base())  // who has a base is in its list
      for (Component* c : table->Live()) all.push_back(*c);
  return all;
}

std::vector<Ref<Object>> Find::Roots() {
  std::vector<Ref<Object>> roots;
  for (const auto& root : World::Get().Roots()) roots.push_back(*root);
  return roots;
}

std::vector<Ref<Object>> Find::Tagged(std::string_view tag) {
  const std::vector<Object*>& list = World::Get().Tagged(TagNames().Find(tag));
  return std::vector<Ref<Object>>(list.begin(), list.end());
}
Ref<Object> Find::FirstTagged(std::string_view tag) {
  const std::vector<Object*>& list = World::Get().Tagged(TagNames().Find(tag));
  return list.empty() ? nullptr : list.front();
}
Ref<Object> Find::Named(std::string_view name) {
  const std::vector<Object*>& list = World::Get().Named(std::string(name));
  return list.empty() ? nullptr : list.front();
}
Ref<Object> Find::NamedWithHidden(std::string_view name) {
  if (Ref<Object> active = Named(name)) return active;
  Ref<Object> found;
  walk(Roots(), [&](Object& o) {
    if (!found && o.Name() == name) found = o;
  });
  return found;
}
