#pragma once
#include "hud/controls/joy_scroll.h"

// Gives the row that keys or a pad have marked, in the bag, a shop or among recipes, its short cuts: use, drop, craft.
class PadLists : public Component {
 public:
  std::string Use, Other, Wish;  // buttons of Input

  void started() override;
  void frame() override;

 private:
  JoyScroll own_, others_;
  JoyScrollCrafter recipes_;
};
