#pragma once
#include <string>

#include "engine/objects/component.h"

// Lets a button of Input click the Button of its object, whenever a finger could.
class KeyButton : public Component {
 public:
  std::string Pressed;

  void frame() override;
};
