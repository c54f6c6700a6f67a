#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

class Sprite;
class SpriteMask;

// Small things that vary how objects look, and keep them drawn in the right order.

// There only by chance.
class RandomShow : public Component {
 public:
  float ShowChance = 25;  // percent
  void started() override;
};

class RandomRotation : public Component {
 public:
  float RandomZSizeMin = -360, RandomZSizeMax = 360;
  void started() override;
};

// Another size for each; with FadeUp it grows to it.
class RandomScale : public Component {
 public:
  bool FadeUp = false;
  float ScaleSizeMin = 0, ScaleSizeMax = 1.5f, Speed = 0.1f;
  void started() override;
  void frame() override;

 private:
  Vec3 target_;
};

// Another size, side and tilt each time it appears.
class ScaleFliper : public Component {
 public:
  float MinScale = 0.9f, MaxScale = 1.1f, RoationSize = 0;
  void enabled() override;
};

// One picture by chance for all its sprites.
class SpriteRandomer : public Component {
 public:
  std::vector<Ref<Sprite>> SpriteObject;
  std::vector<Picture> Sprites;
  void started() override;
};

// A flip-book that is turned by a value.
class SpritePreload : public Component {
 public:
  std::vector<Picture> PreloadSprites;
  Ref<Sprite> PreloadRenderer;
  float Value = 0, ValueMax = 0;
  void frame() override;
};

// A lamp that shines at night, and at any hour where it is always dark.
class HeadLight : public Component {
 public:
  Ref<Object> FlashLight;
  void lateFrame() override;
};

// Keeps a mask in step with a sprite that changes.
class MaskCombo : public Component {
 public:
  Ref<Sprite> SpriteRender;
  Ref<SpriteMask> Mask;
  void lateFrame() override;
};
