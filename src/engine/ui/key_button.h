#pragma once
#include <string>

#include "engine/objects/component.h"

class Label;

// A button of Input in the place of a finger: it presses an element for as long as it is held, and clicks it when let
// go.
class KeyPress {
 public:
  void Begin(Ref<Object> element, const std::string& button);
  bool Follow();  // in every frame; true when it clicks
  void Cancel();

 private:
  void tell(void (Component::*what)(const PointerPress&)) const;

  Ref<Object> element_;
  std::string button_;
};

// Lets a button of Input press its object, whenever a finger could.
class KeyButton : public Component {
 public:
  std::string Pressed;
  Ref<Label> Sign;  // tells the key, while one plays with keys

  static bool Takes(const std::string& button);  // one of them is pressed by it now

  void frame() override;
  void disabled() override { press_.Cancel(); }

 private:
  KeyPress press_;
};
