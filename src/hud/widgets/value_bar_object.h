#pragma once
#include "engine/objects/component.h"

// A bar in the world: its strip shrinks toward one end.
class ValueBarObject : public Component {
 public:
  Ref<Object> Bar;
  float Value = 50, ValueMax = 100;

  void started() override;
  void frame() override;

 private:
  Vec3 positionTmp;
};
