#pragma once
#include "engine/objects/component.h"

// Its object stands there several times, side by side.
class Row : public Component {
 public:
  int Times = 1;
  float Step = 1;

  void enabled() override;
};
