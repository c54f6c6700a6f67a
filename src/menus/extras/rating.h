#pragma once
#include <vector>

#include "engine/objects/component.h"

class WelcomeDialog;

// Asks the player to rate the game, and opens its page in the store.
class RatingDialog : public Component {
 public:
  std::vector<Ref<Object>> Icon;  // the second one is shown

  void Rate();
  void Cancel();

  void enabled() override;
};

// Opens that dialog for whoever asks the game's root. Outside the menu there is none.
class GameRating : public Component {
 public:
  void RatingGame();
};

// Asks once a visit to the menu, when the news are closed and a character shows a finished game.
class RatingAfterFinished : public Component {
 public:
  std::vector<Ref<Object>> FlagSuccess;
  float RatingDelay = 1.5f;
  bool flagChecked = false;
  Ref<WelcomeDialog> WelcomDia;

  void lateFrame() override;

 private:
  float delay_ = 0;
};
