#pragma once
#include "engine/objects/component.h"

// One end of a ladder. It takes the player through the floor to the other.
class Ladder : public Component {
 public:
  Ref<Object> OtherEnd;
  float Duration = 0.8f;  // seconds

  void Select() { Run(climbing()); }

 private:
  Routine climbing();
};
