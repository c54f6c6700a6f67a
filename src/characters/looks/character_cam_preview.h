#pragma once
#include "engine/objects/component.h"

class Camera;
class Image;

// A camera that films the player for the screen's small portrait. It draws only for a moment after each change.
class CharacterCamPreview : public Component {
 public:
  Ref<Object> FocusObject;  // none: the player
  Vec3 Offset{0, 0, -10};
  Ref<Camera> Cam;
  Ref<Image> Output;  // shows what it drew
  float timeRefresh = 1;

  void RefreshPreview();

  void physicsStep() override;
  void lateFrame() override;
};
