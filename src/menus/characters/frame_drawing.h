#pragma once
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"

class Particles;

struct FrameScene {
  std::string SceneName;
  Picture Image;
};

// The picture frame of the start page: shows the place where the chosen character stays.
class FrameDrawing : public Component {
 public:
  std::vector<FrameScene> Drawed;
  Ref<Sprite> CanvasDrawing;
  FrameScene DrawedScene;
  Ref<Particles> FX;
  Picture EmptySprite;

  void ApplyDrawScene(const std::string& sceneStay);
  void ResetNull() { nullImage = false; }
  void ResetImage();
  void NullImage();

 private:
  Routine draw(Picture image);

  bool nullImage = false;  // nobody to show a place for: a picture on its way must not appear
  Running drawing_;
};
