#pragma once
#include "engine/objects/component.h"

// For developers: what the save holds of the shared chest, over the running game until ShowDebugObj is off.
class ChestReadOut : public Component {
 public:
  void drawGui() override;
};
