#pragma once

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

// Small things that fit panels and sprites to the shape of the screen, or to each other.

// Pulses from its first moment, with a sound: a critical hit.
class SwingRect : public Component {
 public:
  Sound CriticalSoundFX;
  float Speed = 20, Scale = 1;
  float DeltaTime = 0;  // its phase
  void started() override;
  void physicsStep() override;

 private:
  float swing_ = 0;
};
