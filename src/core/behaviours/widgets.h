#pragma once
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

class Button;
class Image;
class SpriteMask;

// Small things that give buttons and other elements of the screen their feel.

// An icon that is pale while its button can't be used.
class ButtonPairIcon : public Component {
 public:
  Ref<Button> BT;
  Ref<Image> Icon;
  Color InactiveColor;
  void started() override;
  void lateFrame() override;

 private:
  Color usual_;
};

// A round gauge, drawn by masks from full to nearly empty.
class CircleMask : public Component {
 public:
  float Value = 0, ValueMax = 0;
  std::vector<Picture> SpritesMask;
  Ref<SpriteMask> Masker;
  void enabled() override { frame(); }
  void frame() override;
};
