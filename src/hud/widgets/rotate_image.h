#pragma once
#include "engine/objects/component.h"

// Turns its object, steadily.
class RotateImage : public Component {
 public:
  float Speed = 5;  // radians a second

  void Starting() { angle = 0; }

  void frame() override;

 private:
  float angle = 0;
};
