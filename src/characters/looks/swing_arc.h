#pragma once
#include "engine/objects/component.h"

class Sprite;

// The trace of the player's blow in the air: as long as it reaches.
class SwingArc : public Component {
 public:
  Ref<Sprite> Trace;
  float Height = 1.5f;
  float Ahead = 0.9f;  // share of the picture that lies before the shoulder

  void created() override;
};
