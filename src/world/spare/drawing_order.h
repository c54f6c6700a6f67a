#pragma once

#include "engine/objects/component.h"

class SortingGroup;
class Sprite;
class SpriteMask;

// The farther to the right, the farther in front.
class SorterPosition : public Component {
 public:
  Ref<SortingGroup> SpriteRenderer;  // none: its own
  int DevideValue = 1;               // units for each step of the order

  void started() override;
  void frame() override;
};

// A mask always has the shape of a picture that changes.
class PairSpriteMask : public Component {
 public:
  Ref<Sprite> SpriteRender;
  Ref<SpriteMask> Mask;
  void frame() override;
};

// A mask that is meant for one picture alone. Masks only reach as far as their SortingGroup, so there is nothing to do.
class FixMask : public Component {
 public:
  Ref<Sprite> SpriteRender;
  Ref<SpriteMask> Mask;
};

// Marks a canvas that lies over the lit world, as all of them do: the interface is drawn after the night.
class SetCanvasCamera : public Component {
 public:
  Ref<class Canvas> MainHUDCanvas;
};

// Knows that it has been shown.
class OnVisible : public Component {
 public:
  bool IsVisible = false;
  void enabled() override { IsVisible = true; }
};
