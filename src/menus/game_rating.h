#pragma once
#include "engine/objects/component.h"

// Asks the player to rate the game.
class GameRating : public Component {
 public:
  void RatingGame();
};
