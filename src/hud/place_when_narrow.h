#pragma once
#include "engine/ui/ui_rect.h"

// Another place for a rectangle on screens that are too narrow for its usual one.
class PlaceWhenNarrow : public Component {
 public:
  float Below = 1216;  // width of the canvas
  Anchors Anchor;
  Vec2 Pivot{0.5f, 0.5f}, At, Size;

  void enabled() override;
  void lateFrame() override;

 private:
  void swap();

  bool isNarrow_ = false;  // then these fields hold the usual place
};
