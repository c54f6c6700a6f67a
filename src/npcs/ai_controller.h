#pragma once
#include "engine/objects/component.h"

// The brain of an NPC.
class AIController : public Component {
 public:
  Ref<Object> Leader;  // whom it follows
};
