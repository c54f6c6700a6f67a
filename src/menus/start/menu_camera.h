#pragma once
#include "engine/objects/component.h"

// The camera of the menu: glides to the spot of each page and drifts a little there, as if the picture breathed.
class GUICameraController : public Component {
 public:
  Ref<Object> Target;
  float Speed = 30;
  Vec2 Drift;               // how far it wanders, in world units...
  float DriftSeconds = 40;  // ... and how long one round takes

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
