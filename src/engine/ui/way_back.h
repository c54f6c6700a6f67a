#pragma once
#include "engine/objects/component.h"
#include "engine/objects/event.h"

// Where the button "Back" leads: usually it sits on a window's cross, and presses it. Only the frontmost one answers,
// and none that lies behind a shade, so Back closes the topmost window and only that.
class WayBack : public Component {
 public:
  Event OnBack;  // without any, the Button of this object is clicked

  static Ref<WayBack> Topmost();
  void Take();
};
