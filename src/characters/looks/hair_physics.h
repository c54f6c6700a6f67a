#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"

// Two styles of hair have something that hangs from them and moves by itself.
class HairPhysics : public Component {
 public:
  Ref<Sprite> Hair;
  Ref<Object> PhysicsHair16, PhysicsHair17;
  void frame() override;

 private:
  Ref<Object> physicHair;
  Picture seen_;
};

// Points its top at its parent, like a link of a chain.
class SnapToClosedTransform : public Component {
 public:
  void lateFrame() override;
};
