#pragma once
#include "engine/drawing/sprite.h"

// Shows pictures one after the other on the sprite beside it: blows, dust, fire. One that doesn't loop is over after
// its last picture, which vanishes unless it Stays.
class FlipBook : public Component {
 public:
  std::vector<Picture> Frames;
  float Seconds = 0.05f;  // for each
  bool Loop = false, Stays = false;

  void enabled() override;
  void frame() override;

 private:
  void show(size_t picture);

  float time_ = 0;
  bool over_ = false;
};
