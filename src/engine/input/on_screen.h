#pragma once
#include "engine/objects/component.h"

class UiRect;

// The joystick on the screen. A press anywhere on its rectangle puts the ring there; the way of the finger from it moves
// two named axes.
class Joystick : public Component {
 public:
  std::string AxisX = "Horizontal", AxisY = "Vertical";
  Ref<UiRect> Ring, Knob;  // pictures that follow; may be missing
  float Reach = 90;        // pixels of the canvas from the middle to the full value

  void Reset();  // as if the finger had left it

  void started() override;
  void disabled() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerDragged(const PointerPress& press) override;
  void pointerReleased(const PointerPress& press) override;

 private:
  void follow(const PointerPress& press);

  int finger_ = -1;
  Vec2 home_, middle_;  // places of the ring on this rectangle
};

// A button on the screen that counts as the named button of the game for as long as it is pressed.
class TouchButton : public Component {
 public:
  std::string Button;

  void Reset();

  void disabled() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerReleased(const PointerPress& press) override;

 private:
  int finger_ = -1;
};
