#include <cmath>
#include <utility>

#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_place.h"

DESCRIBE(Joystick, Component) {
  FIELDS(AxisX, AxisY, Ring, Knob, Reach, DeadZone)
  METHODS(Reset)
}
DESCRIBE(PadButton, Control) { FIELDS(Feeds) }

static Vec2 pointOn(const Component& element, Vec2 screen) {
  return UiPlaces::OnScreen(element.object()).matrix.Inverse().Apply(screen);
}

void Joystick::started() {
  if (Ring) home_ = middle_ = Ring->LocalPosition();
}

Vec2 Joystick::Home() const { return UiPlaces::OnScreen(object()).matrix.Apply(home_); }

void Joystick::pointerPressed(const PointerPress& press) {
  if (finger_ >= 0) return;
  finger_ = press.finger;
  Vec2 point = pointOn(*this, press.screen);
  // Near its usual place it stays there, so that a thumb put on the edge of the ring goes that way at once.
  middle_ = Distance(point, home_) > Reach * 1.5f ? point : home_;
  follow(press);
}
// After a Reset, whoever still pushes walks on once the ring is seen. While it isn't, only who pushes anew steers.
void Joystick::pointerDragged(const PointerPress& press) {
  if (finger_ < 0 && press.finger == last_) {
    const float push = Distance(pointOn(*this, press.screen), middle_) / std::max(Reach, 1.0f);
    if (push > 0.5f && (hasRested_ || !Ring || Ring->object().IsShown())) finger_ = last_;
    hasRested_ = hasRested_ || push < DeadZone;  // no thumb rests quite in the middle, nor quite still
  }
  if (press.finger == finger_) follow(press);
}
void Joystick::pointerReleased(const PointerPress& press) {
  if (press.finger == finger_) Reset();
}

void Joystick::follow(const PointerPress& press) {
  Vec2 way = (pointOn(*this, press.screen) - middle_) / std::max(Reach, 1.0f);
  if (way.Length() > 1) way = way.Normalized();
  if (Ring) Ring->SetLocalPosition(middle_);
  if (Knob) Knob->SetLocalPosition((Knob->object().Parent() == Ref<Object>(object()) ? middle_ : Vec2{}) + way * Reach);
  bool isDead = way.Length() < DeadZone;
  Input::SetAxis(AxisX, isDead ? 0 : way.x);
  Input::SetAxis(AxisY, isDead ? 0 : way.y);
}

void Joystick::Reset() {
  if (finger_ < 0) return;
  last_ = std::exchange(finger_, -1);
  hasRested_ = false;
  if (Ring) Ring->SetLocalPosition(home_);
  if (Knob) Knob->SetLocalPosition(Knob->object().Parent() == Ref<Object>(object()) ? home_ : Vec2{});
  Input::SetAxis(AxisX, 0);
  Input::SetAxis(AxisY, 0);
}
void Joystick::disabled() { Reset(); }

void PadButton::pointerPressed(const PointerPress& press) {
  Control::pointerPressed(press);
  if (pressed_) Input::SetHeld(Feeds, true);
}
void PadButton::pointerReleased(const PointerPress& press) {
  if (pressed_) Input::SetHeld(Feeds, false);
  Control::pointerReleased(press);
}
void PadButton::disabled() {
  if (pressed_) Input::SetHeld(Feeds, false);
  pressed_ = false;
}
