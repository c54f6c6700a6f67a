#pragma once
#include <string>

#include "engine/ui/controls.h"

// Lets the credits roll while nobody holds them.
class CreditMove : public Component {
 public:
  Ref<ScrollView> CreditScroll;
  float Speed = 0.01f;  // of the whole way, a second; below 0 it leads down
  float StartPosition = 1;

  void enabled() override;
  void frame() override;
};

// Writes the game's version into the label beside it, where TextShow says "<version>".
class GameVersion : public Component {
 public:
  std::string TextShow;

  void frame() override;
};
