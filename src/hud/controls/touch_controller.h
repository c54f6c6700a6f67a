#pragma once
#include <vector>

#include "engine/ui/controls.h"

// The layer under the thumbs: gives the stick its share of it, and shows the button that reloads.
class TouchController : public Component {
 public:
  Ref<UiRect> BaseCanvas, JoyStick;
  Ref<Image> ReloadButton;

  void enabled() override;
  void lateFrame() override;

 private:
  void showReload();
};

// Takes the touch controls away, until somebody asks for them.
class TouchControllerControl : public Component {
 public:
  std::vector<Ref<Object>> ControllerElement;
  Event OnStart;  // a screen that is played by touch or mouse calls Hide(true) here

  void Hide(bool show);

  void started() override;
};

// Buttons that were hidden in the middle of a press come back at their usual size.
class KeepTouchScale : public Component {
 public:
  std::vector<Ref<PadButton>> BT;

  void enabled() override;
};
