#pragma once
#include "engine/objects/component.h"

// The camera of the menu: glides to the spot of each page, and sways when the phone is tipped.
class GUICameraController : public Component {
 public:
  Ref<Object> Target;
  float Speed = 30;
  float rotationTarget = 0, rotateSpeed = 0;  // degrees

  void CameraSelect(Ref<Object> target) { Target = target; }

  void created() override;
  void frame() override;
};

// Where everybody finds the one camera of the menu.
namespace GUICameraInstance {
inline Ref<GUICameraController> Cam;
}

// The spot from which a page is seen.
class GUICameraTrigger : public Component {
 public:
  Ref<Object> CameraPos;

  void enabled() override;
};
