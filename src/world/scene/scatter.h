#pragma once
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"

// Strews scenery over the level ground to the right of its object: unevenly, but the same at every visit. Doors are
// kept clear.
class Scatter : public Component {
 public:
  std::vector<Ref<Object>> Of;  // templates, taken in turn
  float Length = 10, Every = 3;
  float Smallest = 0.8f, Largest = 1.1f;
  int Order = 0;  // added to the pictures' own: below 0 they stand behind the other scenery
  Color Tint;

  void started() override;

 private:
  void plant(Object& kind, Vec2 at);
};
