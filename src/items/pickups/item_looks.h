#pragma once
#include <vector>

#include "engine/drawing/light.h"
#include "engine/drawing/sprite.h"

class WorldText;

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

// A name that follows an item, from the moment when the player has come near.
class ItemName : public Component {
 public:
  Color TextColor;
  Ref<WorldText> Text;
  Ref<Object> Item;
  float DistanceToSee = 5;

  void started() override;
  void frame() override;
};
