#pragma once

#include "engine/ui/graphics.h"

// A picture that is there within a few frames, whenever it is shown.
class ImageFadein : public Component {
 public:
  Ref<Image> Picture;
  float Speed = 0.3f;  // a frame

  void enabled() override;
  void frame() override;
};
