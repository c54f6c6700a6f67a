#pragma once

#include "engine/objects/component.h"

class UiRect;

// Scales a rectangle by how the screen compares to the one it was made for, anew at each showing.
class ScaleByScreenSize : public Component {
 public:
  Ref<UiRect> Rect;  // none: its own
  float PerfectWidth = 1920, PerfectHeight = 1080;
  bool AllAAxis = true;  // else the width decides for both
  float EnableDelay = 0;

  void enabled() override;

 private:
  void scale();
};
