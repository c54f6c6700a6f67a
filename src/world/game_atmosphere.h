#pragma once
#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"

// The sky over a scene.
class SkySystem : public Component {
 public:
  Ref<Drawn> Sky;  // its colour also tints the water
};

// What a scene has above it; registers itself with the weather.
class GameAtmosphere : public Component {
 public:
  Ref<SkySystem> Sky;
};
