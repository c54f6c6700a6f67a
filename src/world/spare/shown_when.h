#pragma once
#include <vector>

#include "engine/objects/component.h"

// In a game that a developer's command has touched.
class ShowIfCheated : public Component {
 public:
  std::vector<Ref<Object>> Objects;
  void frame() override;
};
