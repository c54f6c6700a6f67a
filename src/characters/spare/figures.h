#pragma once

#include "characters/looks/job_icon.h"
#include "engine/objects/component.h"

class JobIcon;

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
