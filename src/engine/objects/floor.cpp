#include "engine/objects/floor.h"

DESCRIBE(Floor, Component) {}

std::optional<float> Floor::Highest(const std::vector<Ref<Floor>>& floors, float x) {
  std::optional<float> highest;
  for (const Ref<Floor>& floor : floors) highest = std::max(highest, floor->HeightAt(x));
  return highest;
}
