#pragma once
#include <string>

#include "engine/objects/component.h"

class Image;

// Shows something after a while, for a while, once. Pauses don't hold it up.
class ShowDelay : public Component {
 public:
  float Delay = 1, Duration = 3;
  Ref<Object> Show;
  void Ending();
  void frame() override;

 private:
  bool passed_ = false;
};

// A picture that blinks.
class Fliping : public Component {
 public:
  float Delay = 0.2f;
  void created() override;
  void frame() override;

 private:
  Ref<Image> image_;
  float timeTmp_ = 0;
};

// Leaves the title for another scene as soon as the game root is there.
class ClickToSkipScene : public Component {
 public:
  std::string SceneToGo;
  void ClckToSkip();

 private:
  Routine skip();
  Running skipping_;
};
