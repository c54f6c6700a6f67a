#pragma once
#include <string_view>

#include "engine/ui/graphics.h"

// Tells for some seconds whom one has beaten, and what that has brought.
class SpoilsBanner : public Component {
 public:
  Ref<Label> Headline, Gain;
  Ref<Object> Row, Spoil;  // where they stand side by side, and the template of one
  float LifeTime = 10, Step = 84;

  void Tell(std::string_view foe, std::string_view foeENG, float experience, Vec3 place);

 private:
  void showSpoils(Vec3 place);
};
