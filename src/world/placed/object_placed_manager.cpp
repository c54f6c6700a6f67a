#include "world/placed/object_placed_manager.h"

#include <algorithm>

DESCRIBE(ObjectPlacedManager, Component) {}

void ObjectPlacedManager::AddMoreObject(ObjectPlacedSaved record) {
  if (std::ranges::find(Objects, record.Key, &ObjectPlacedSaved::Key) == Objects.end())
    Objects.push_back(std::move(record));
}

void ObjectPlacedManager::UpdateData(std::string_view key, std::string_view data) {
  if (auto found = std::ranges::find(Objects, key, &ObjectPlacedSaved::Key); found != Objects.end()) found->Data = data;
}

void ObjectPlacedManager::RemoveByKey(std::string_view key) {
  std::erase_if(Objects, [&](const ObjectPlacedSaved& record) { return record.Key == key; });
}

int ObjectPlacedManager::SeedPlaced(std::string_view itemKey) const {
  return static_cast<int>(std::ranges::count(Objects, itemKey, &ObjectPlacedSaved::ItemKey));
}
