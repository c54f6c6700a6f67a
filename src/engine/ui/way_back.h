#pragma once
#include <string>

#include "engine/objects/component.h"
#include "engine/objects/event.h"

// Where the button "Back" leads: usually it sits on a window's cross, and presses it. Only the frontmost one answers,
// and none that lies behind a shade, so Back closes the topmost window and only that.
class WayBack : public Component {
 public:
  Event OnBack;  // without any, the Button of this object is clicked

  static Ref<WayBack> Topmost();
  static void OpensBy(const std::string& button);  // the window that comes now is closed by this button, too
  static void TurnsPage();                         // what comes now takes the place of the window that was there
  void Take();
};
