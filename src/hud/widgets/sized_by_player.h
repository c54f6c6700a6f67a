#pragma once
#include "engine/objects/component.h"

// Gives a window or a corner of the screen the size that the player chose in the settings, as far as there is room. It
// grows from its pivot.
class SizedByPlayer : public Component {
 public:
  Vec2
      Needs;  // of the screen at the usual size, with all that grows beside it; nothing: its own rectangle and a margin

  void enabled() override { lateFrame(); }
  void lateFrame() override;
};
