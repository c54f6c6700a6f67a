#pragma once
#include "engine/objects/event.h"
#include "engine/sound/sound.h"
#include "engine/ui/graphics.h"

// What can be used: it looks pressed or off, and sounds. A press survives its element being hidden and shown again
// within a frame.
class Control : public Component {
 public:
  bool Usable = true;
  Ref<Image> Target;     // shows the state; none: the image on the same object
  Picture Pressed, Off;  // instead of the Target's picture; none: the one of its name that ends in _down or _off
  Color OffTint{0.72f, 0.68f, 0.66f, 1};  // where there is no such picture
  float Sinks = 8;                        // its contents move down so far with the pressed picture
  Sound PressSound;

  bool IsPressed() const { return pressed_; }
  bool CanBeUsed() const;  // usable, and so are all groups above
  float Sunk() const { return sunk_; }

  void lateFrame() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerReleased(const PointerPress& press) override;

 protected:
  Control() = default;
  Ref<Image> target() const;
  void showState();
  // The given picture, or else the one that is named like the usual one with another ending.
  Picture variant(const Picture& given, const Picture& usual, std::string_view ending);
  bool pressed_ = false;

 private:
  float sunk_ = 0;
  Picture variantOf_, variant_;  // the last one that was looked up
  std::string variantEnding_;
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
  Ref<Object> Mark;  // shown while on
  Picture OnPicture, OffPicture;
  Event OnChange;
  void Set(bool on);
  void enabled() override;
  void lateFrame() override;
  void pointerClicked(const PointerPress& press) override;
};
class ScrollView;
// Lies or stands, by the shape of its rectangle; standing, the top is Max. The knob must be its child. In a list, a
// finger that goes across it draws the list along and leaves the value as it was.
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

 private:
  void follow(Vec2 screen);
  void place();
  bool drawsList(const PointerPress& press);

  Vec2 pressedAt_;
  float valueBefore_ = 0;
  bool isDecided_ = false;  // whose the finger is
  Ref<ScrollView> drawn_;
};
class Dropdown : public Control {
 public:
  std::vector<std::string> Options;
  int Value = 0;
  Ref<Label> Caption;
  Ref<Object> List;  // opened by a tap; holds the row
  Ref<Object> Row;   // copied for each option
  Event OnChange;
  void Set(int value);
  void SetOptions(std::vector<std::string> options);
  void Refresh();
  void Open();
  void Close();
  bool IsOpen() const { return IsShown(List); }
  void started() override;
  void frame() override;
  void disabled() override;
  void pointerClicked(const PointerPress& press) override;

 private:
  void makeRows();
  void keepInView();
  std::vector<Ref<Object>> rows_;
  float raised_ = 0;  // how far the open list had to move up
};
class TextField : public Control {
 public:
  std::string Text;
  Ref<Label> Display, Hint;
  int MostCharacters = 0;  // 0: any number
  bool Multiline = false, OnlyNumbers = false;
  bool SelectsAll = false;  // what is written first replaces all that stood there
  Event OnChange, OnEndEdit, OnSelect;
  void Set(std::string_view text);
  void Select();
  void Deselect();
  static void LeaveFor(const Ref<Object>& pressed);  // what was written counts before anything else is pressed
  bool IsSelected() const;
  void started() override;
  void lateFrame() override;
  void disabled() override;
  void pointerClicked(const PointerPress& press) override;

 private:
  friend class Typing;
  void placeCaret(Vec2 screen);
  void write(std::string_view text);  // at the caret
  void erase(int from, int to);       // characters
  void moveCaret(int to);
  void goTo(int place);  // by a key: what was selected no longer is
  bool dropSelected();
  bool isAllSelected_ = false;
  void show();
  int caret_ = 0;
};
// Moves Content behind its own rectangle, by finger and wheel. Buttons inside can still be tapped.
class ScrollView : public Component {
 public:
  Ref<UiRect> Content;
  bool Horizontal = false, Vertical = true;
  Ref<Slider> Bar;
  Vec2 Position() const;  // shares of what can be scrolled: x from the left, y from the bottom, so 1 is the top
  void SetPosition(Vec2 share);
  void SetContentHeight(float height);  // its top stays where it is
  void BringIntoView(const Object& element);

  void started() override;
  void frame() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerDragged(const PointerPress& press) override;

 private:
  Vec2 room() const;      // how far the content can move
  Vec2 scrolled() const;  // how far it has moved, from the upper left
  void scrollTo(Vec2 way);
  void followBar();

  Vec2 speed_;
  bool held_ = false;
  float barValue_ = 1;
};
// The on-screen stick: feeds two axes of Input. A press anywhere on its rectangle puts the ring there.
class Joystick : public Component {
 public:
  std::string AxisX = "Horizontal", AxisY = "Vertical";
  Ref<UiRect> Ring, Knob;  // pictures that follow; may be missing
  float Reach = 70;        // pixels the knob moves
  float DeadZone = 0.1f;
  void Reset();       // as if the finger had left it, until it pushes again
  Vec2 Home() const;  // on the screen, where the ring is while nobody steers

  void started() override;
  void disabled() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerDragged(const PointerPress& press) override;
  void pointerReleased(const PointerPress& press) override;

 private:
  void follow(const PointerPress& press);
  int finger_ = -1, last_ = -1;  // that steers, and that did until the last Reset
  bool hasRested_ = false;       // since then
  Vec2 home_, middle_;           // of the ring, from this rectangle's pivot
};
// An on-screen button that feeds a button of Input.
class PadButton : public Control {
 public:
  std::string Feeds;
  void Reset() { disabled(); }  // as if the finger had left it
  void disabled() override;
  void pointerPressed(const PointerPress& press) override;
  void pointerReleased(const PointerPress& press) override;
};
