#pragma once
#include <optional>

#include "engine/objects/component.h"

// Something to stand on whose height is known from its data alone, before anything lives. What a scene puts "on" an x
// comes to stand on the highest floor there.
class Floor : public Component {
 public:
  virtual std::optional<float> HeightAt(float x) const = 0;  // in the world; none beside it and in its gaps

  static std::optional<float> Highest(const std::vector<Ref<Floor>>& floors, float x);

 protected:
  Floor() = default;
};
