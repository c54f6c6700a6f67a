#pragma once
#include "engine/objects/event.h"
#include "engine/ui/graphics.h"

// What can be used: it looks pressed or grey, and sounds. A press survives its element being hidden and shown again within a
// frame.
class Control : public Component {
 public:
  bool Usable = true;
  Ref<Image> Target;                     // shows the state; none: the image on the same object
  Picture Pressed, Off;                  // instead of the Target's picture
  Color OffTint{0.72f, 0.68f, 0.66f, 1};
  Ref<UiRect> Face;                      // moves down a little while pressed

  bool IsPressed() const { return pressed_; }
  bool CanBeUsed() const;  // usable, and so are all groups above

  void enabled() override;
  void lateFrame() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerReleased(const PointerPress& press) override;

 protected:
  Control() = default;
  bool pressed_ = false;

 private:
  Picture usual_;
  Vec2 faceAt_;
};

class Button : public Control {
 public:
  Event OnClick, OnPress, OnRelease;
  void Click();  // as if it was tapped
  void pointerPressed(const PointerPress& press) override;
  void pointerReleased(const PointerPress& press) override;
  void pointerClicked(const PointerPress& press) override;
};

// Setting a control's value from code raises OnChange too, but only when the value really changes.
class Toggle : public Control {
 public:
  bool IsOn = false;
  Ref<Object> Mark;          // shown while on
  Picture OnPicture, OffPicture;
  Event OnChange;
  void Set(bool on);
  void enabled() override;
  void pointerClicked(const PointerPress& press) override;
};
class Slider : public Control {
 public:
  float Min = 0, Max = 1, Value = 0;
  bool WholeNumbers = false;
  Ref<UiRect> Knob;
  Ref<Image> Filled;
  Event OnChange;
  void Set(float value);
  void enabled() override;
  void lateFrame() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerDragged(const PointerPress& press) override;
};
class Dropdown : public Control {
 public:
  std::vector<std::string> Options;
  int Value = 0;
  Ref<Label> Caption;
  Ref<Object> List;       // opened by a tap; holds the row
  Ref<Object> Row;        // copied for each option
  Event OnChange;
  void Set(int value);
  void SetOptions(std::vector<std::string> options);
  void Refresh();
  void Open();
  void Close();
  void started() override;
  void pointerClicked(const PointerPress& press) override;
};
class TextField : public Control {
 public:
  std::string Text;
  Ref<Label> Display, Hint;
  int MostCharacters = 0;      // 0: any number
  bool Multiline = false, OnlyNumbers = false;
  Event OnChange, OnEndEdit, OnSelect;
  void Set(std::string_view text);
  void Select();
  void Deselect();
  bool IsSelected() const;
  void frame() override;
  void disabled() override;
  void pointerClicked(const PointerPress& press) override;

 private:
  friend class UiSystem;
  int caret_ = 0;
};
// Moves Content behind its own rectangle, by finger and wheel. Buttons inside can still be tapped.
class ScrollView : public Component {
 public:
  Ref<UiRect> Content;
  bool Horizontal = false, Vertical = true;
  Ref<Slider> Bar;
  Vec2 Position() const;          // 1 = top, 0 = right... of what can be scrolled
  void SetPosition(Vec2 share);
  void SetContentHeight(float height);
  void frame() override;

 private:
  Vec2 speed_;
};
// The on-screen stick: feeds two axes of Input. A press anywhere on its rectangle puts the ring there.
class Joystick : public Component {
 public:
  std::string AxisX = "Horizontal", AxisY = "Vertical";
  Ref<UiRect> Ring, Knob;  // pictures that follow; may be missing
  float Reach = 70;       // pixels the knob moves
  float DeadZone = 0.1f;
  void Reset();
  void frame() override;
  void disabled() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerDragged(const PointerPress& press) override;
  void pointerReleased(const PointerPress& press) override;
};
// An on-screen button that feeds a button of Input.
class PadButton : public Control {
 public:
  std::string Feeds;
  void disabled() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerReleased(const PointerPress& press) override;
};

// Windows for developers, drawn with Dear ImGui inside `drawGui`. Also the way to put lines over the running game.
namespace DeveloperGui {
bool IsOn();
}
