#pragma once
#include <vector>

#include "engine/ui/graphics.h"

// How many crafts wait to be collected, and a little picture that moves while one is being made.
class CraftNotification : public Component {
 public:
  Ref<Label> FinishedNumber;
  Ref<Object> BG;
  std::vector<Picture> ProcessingSprite;
  Ref<Image> Processing;
  float TimeSpeed = 0.8f;  // seconds a picture
  bool IsCrafting = false;

  void SetCompleted(int num);

  void created() override { SetCompleted(0); }
  void frame() override;

 private:
  float timeTmp_ = 0;
  size_t index_ = 0;
};
