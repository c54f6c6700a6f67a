#pragma once
#include "engine/objects/component.h"

// The fight with a fish on the hook, as the player sees it.
class GUIFishing : public Component {
 public:
  void Cancel();
};
