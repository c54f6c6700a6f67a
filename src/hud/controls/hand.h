#pragma once
#include "engine/objects/component.h"

// The player's hand: its button does what the nearest prompt offers, or else takes what lies nearest.
class Hand : public Component {
 public:
  float Reach = 2;  // to things that lie about

  void frame() override;

 private:
  void takeNearest() const;
  bool useNearest() const;
};
