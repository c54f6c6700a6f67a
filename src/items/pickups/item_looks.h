#pragma once
#include <vector>

#include "engine/drawing/light.h"
#include "engine/drawing/sprite.h"

// Shows one of several weapons by chance, each time it is enabled.
class ItemEquipRandom : public Component {
 public:
  std::vector<Picture> Weapons;
  Ref<Sprite> Weapon;
  Ref<SpriteMask> Marker;  // takes the same shape

  void enabled() override;
};

// Gives lights the colour of a sprite.
class KeepSameColorAsLight : public Component {
 public:
  Ref<::Light> HardLight, Light;
  Ref<Sprite> Render;

  void frame() override;
};
