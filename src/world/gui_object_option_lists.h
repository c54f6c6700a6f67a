#pragma once
#include "engine/objects/component.h"

// The ring of things that can be done with whatever the player looks at.
class GUIObjectOptionLists : public Component {
 public:
  void ClearOption();
};
