#pragma once
#include "engine/objects/component.h"

class Control;

// The first page of the menu: it has no character on it, and a way to the web only where that can be reached.
class GUIWelcome : public Component {
 public:
  Ref<Object> WWWBT, Previewer;
  Ref<Control> Play;  // keys begin here

  void enabled() override;
  void frame() override;
};
