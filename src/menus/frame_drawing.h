#pragma once
#include <string>

#include "engine/objects/component.h"

// The picture frame of the start page: shows the place where the chosen character stays.
class FrameDrawing : public Component {
 public:
  void ApplyDrawScene(const std::string& sceneStay);
  void ResetNull();
  void ResetImage();
  void NullImage();
};
