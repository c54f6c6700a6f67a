#pragma once
#include "engine/ui/graphics.h"

// The clock of the screen: the hour, the day, and what the sky does.
class GUIWatch : public Component {
 public:
  Ref<Label> TimeText, DayText;
  Ref<Image> SkyIcon;
  Picture Day, Night, Rain;

  void frame() override;
};
