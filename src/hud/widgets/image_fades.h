#pragma once
#include <vector>

#include "engine/ui/graphics.h"

// A picture that is there within a few frames, whenever it is shown.
class ImageFadein : public Component {
 public:
  Ref<Image> Picture;
  float Speed = 0.3f;  // a frame

  void enabled() override;
  void frame() override;
};

// A picture that takes on another colour, as fast as a curve of its age says.
class ImageTimeLerpFade : public Component {
 public:
  float Delay = 0.5f;  // a factor of the speed
  Color StartColor, EndColor;
  Ref<Image> Img;
  std::vector<float> Curve{1};  // at each full second; the last holds on

  void created() override;
  void lateFrame() override;

 private:
  float time_ = 0;
};
