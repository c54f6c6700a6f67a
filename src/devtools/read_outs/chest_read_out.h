#pragma once
#include "engine/objects/component.h"

// For developers: what the save holds of the shared chest, over the running game while ShowDebugObj is on.
class ChestReadOut : public Component {
 public:
  void drawGui() override;
};
