#pragma once
#include "engine/objects/component.h"

// A stick or button of the screen that fades while the player uses keys or a pad.
class FadesForKeys : public Component {
 public:
  void frame() override;
};
