#pragma once
#include <string>

#include "engine/ui/graphics.h"
#include "hud/widgets/typewriter.h"

// A text that types itself, with clicks, whenever it is shown.
class RunText : public Component {
 public:
  std::string TargetText;
  float Speed = 0.2f;   // seconds a letter
  Ref<Label> TextShow;  // none: that of its own object
  bool finished = false;

  void enabled() override;
  void lateFrame() override;

 private:
  Typewriter typewriter_;
};

// One page of a tutorial.
class PageTutorial : public Component {
 public:
  Ref<RunText> TutorialText;
  Ref<Image> Picture;

  void Skip() {}
};
