#pragma once

#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/objects/event.h"

class Button;
class Image;
class UiRect;

// A pressed button shrinks and sinks, and comes back softly.
class ButtonEffect : public Component {
 public:
  bool OnlyScale = false;
  Ref<Object> Target;  // what moves; none: its own object
  float PositionHover = 2, ClickScale = 0.9f, HoveringScale = 1, CustomX = 0;
  float DelayScaleBack = 3, DelayPositionBack = 10;  // frames or so
  void Press();
  void Released() { hovered_ = false; }
  void OnHover() {}

  void started() override;
  void lateFrame() override;
  void pointerEntered() override { hovered_ = true; }
  void pointerLeft() override;
  void pointerPressed(const PointerPress&) override { Press(); }
  void pointerReleased(const PointerPress&) override { Released(); }

 private:
  void reset();
  Ref<Button> button_;
  Ref<UiRect> rect_;
  Vec3 scale_;
  Vec2 place_;
  bool hovered_ = false;
  float resetTime_ = 0;  // above 0: back at once when it has passed
};
class ButtonIconColor : public Component {
 public:
  Ref<Image> Icon;
  Ref<Button> BT;
  Color interactableColor, DisableColor{1, 1, 1, 0.5f};
  void frame() override;
};

// Acts when it has been held long enough, perhaps again and again.
class HoldButton : public Component {
 public:
  bool HoldKeepActive = false;
  Event onLongPress;
  float requiredHoldTime = 2;
  void lateFrame() override;
  void pointerLeft() override { isPressing_ = false; }
  void pointerPressed(const PointerPress&) override;
  void pointerReleased(const PointerPress&) override { isPressing_ = false; }

 private:
  bool isPressing_ = false;
  float pressTime_ = 0;
};

// An element of the screen that stays over something in the world.
class AnchorePositionFrom3D : public Component {
 public:
  Ref<Object> Target;
  Vec2 Offset;
  Ref<UiRect> Rect;
  void started() override;
  void lateFrame() override;
};

// Makes room: stands elsewhere while something is shown.
class GUIInShowStepUp : public Component {
 public:
  Ref<Object> Target;
  Ref<UiRect> StepGUI;
  Vec2 PointStep;
  void started() override;
  void frame() override;

 private:
  Vec2 usual_;
};

// An image that is seen only outside its mask.
class CustomMaskUI : public Component {
 public:
  void created() override;
};

// Lets the caret of a text field fill it, once the field has made one.
class CarretZero : public Component {
 public:
  Ref<UiRect> Caret;
  void frame() override;
};
