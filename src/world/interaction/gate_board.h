#pragma once
#include "engine/drawing/shapes.h"

class InteractiveTrigger;

// The board on a gate tells from afar where the way leads. Near by, the gate's own prompt stands in its place.
class GateBoard : public Component {
 public:
  Ref<InteractiveTrigger> Gate;
  Ref<WorldText> Words;
  float Room = 2;  // for the words, from left to right

  void lateFrame() override;
};
