#pragma once
#include "engine/objects/component.h"

class Particles;

// What decides where in the picture a thing is drawn, and what a mask cuts.

// Its particles fly before everything of their layer.
class DepthSorting : public Component {
 public:
  Ref<Particles> particleSystem;  // none: its own
  void started() override;
};
