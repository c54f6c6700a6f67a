#include "hud/controls/on_hold_button.h"

#include "core/quorvel.h"
#include "engine/time/clock.h"

DESCRIBE(OnHoldButton, Component) { FIELDS(Method, Parameter, Target, DelayTimeMax) }

void OnHoldButton::hold(bool on) {
  holded_ = on;
  delay_ = 0;
}

void OnHoldButton::lateFrame() {
  if (std::exchange(Quorvel.OnMouseExit, false)) hold(false);
  if (!holded_) return;
  if (delay_ < DelayTimeMax)
    delay_ += Clock::FrameTime();
  else if (Target)
    send();
}

void OnHoldButton::send() const {
  if (Parameter.empty())
    Target->SendUpward(Method);
  else if (const std::optional<int32_t> number = Numbers::ParseInt(Parameter))
    Target->SendUpward(Method, *number);
  else
    Target->SendUpward(Method, Parameter);
}
