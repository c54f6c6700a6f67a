#pragma once
#include "engine/objects/component.h"

// The player's hand: its button does what the nearest prompt offers, unless something that can be taken lies nearer.
class Hand : public Component {
 public:
  float Reach = 2;         // to things that lie about
  float AtTheFeet = 0.8f;  // what lies so near goes before any prompt

  void frame() override;
};
