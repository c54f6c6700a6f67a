#pragma once
#include <string>

#include "engine/objects/component.h"

// A button that, once it has been held for a moment, sends a message in every frame until it is let go.
class OnHoldButton : public Component {
 public:
  std::string Method, Parameter;  // sent as a whole number where it reads as one
  Ref<Object> Target;             // upward from here
  float DelayTimeMax = 0.5f;

  void enabled() override { hold(false); }
  void lateFrame() override;
  void pointerPressed(const PointerPress&) override { hold(true); }
  void pointerReleased(const PointerPress&) override { holded_ = false; }

 private:
  void hold(bool on);
  void send() const;

  float delay_ = 0;
  bool holded_ = false;
};
