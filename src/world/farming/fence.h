#pragma once
#include "engine/objects/component.h"

// Farm animals that stroll about stay on their side of it. One that is led comes through, and so does everybody else.
class Fence : public Component {
 public:
  void touching(const Touch& touch) override;
};
