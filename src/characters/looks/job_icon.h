#pragma once
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"

class Animator;

// The badge of a trade. A figure in the menu shows that of a saved character...
class JobIcon : public Component {
 public:
  Ref<Sprite> Icon, Class2Icon;
  std::vector<Picture> JobIcons;  // the first for trade 1
  Ref<Animator> animation;

  void UpdateJob(const std::string& suffix);
  void frame() override;

 protected:
  void show(int job, int jobClass, const Picture& none);
};

// ... and the gable of its house that of the one who is played.
class InGameJobIcon : public JobIcon {
 public:
  Picture NoJob;
  void frame() override;
};
