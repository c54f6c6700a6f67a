#pragma once
#include "engine/objects/component.h"

// A name, a sign or words over somebody's head, for the player to read: what the screen lists there gives way.
class Overhead : public Component {
 public:
  static std::vector<Box> AllSeen();  // the parts of all that can be seen now, in the world
};
