#pragma once

#include "characters/looks/job_icon.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"

class JobIcon;

// Keeps a mask in step with a sprite that changes.
class MaskCombo : public Component {
 public:
  Ref<Sprite> SpriteRender;
  Ref<SpriteMask> Mask;
  void lateFrame() override;
};

// The badge of the player's trade, in the game.
class InGameJobIcon : public JobIcon {
 public:
  Picture NoJob;
  void frame() override;
};

// Marks eyes from which rays would come.
class EyeRays : public Component {
 public:
  float tmp = 0;
};

// Marks a creature.
class Monster : public Component {};
