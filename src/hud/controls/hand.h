#pragma once
#include "engine/objects/component.h"

// The player's hand: its button takes or uses whatever is nearest.
class Hand : public Component {
 public:
  float Reach = 2;  // to things that lie about

  void frame() override;

 private:
  bool takeNearest() const;
  void useNearest() const;
};
