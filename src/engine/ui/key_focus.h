#pragma once
#include <string>

#include "engine/ui/controls.h"
#include "engine/ui/key_button.h"

// Lets keys and a pad do what a finger does: a mark goes from control to control, among those that no shade covers, and
// a button presses the marked one. The mark comes with every window while one plays by keys; a touch takes it away.
// Without a mark, the first press only shows it, so that nobody presses what they haven't seen marked.
class KeyFocus : public Component {
 public:
  Ref<UiRect> Mark;
  std::string AxisX, AxisY;  // move the mark at any time
  // These move it in a window, too, and there the game doesn't hear them.
  std::string GameAxisX = "Horizontal", GameAxisY = "Vertical";
  std::string Confirm, GameConfirm;  // both press what is marked; in a talk GameConfirm reads on first
  // In a new window the mark begins on a button with the first of these pictures, and on one with the second only where
  // there is nothing better.
  Picture FirstLook, LastLook;
  Picture Cross;  // keys go to no button with this: whoever is still walking when a window comes would get there

  bool IsInWindow() const;  // no stick of the screen can be touched, or a ring of signs is open

  Ref<Control> Focused() const { return Mark && Mark->object().IsShown() ? focused_ : nullptr; }
  // The mark goes there, and then the first press counts, even if no mark was seen because one played by touch.
  void Suggest(Ref<Control> control);
  static void Lead(Ref<Control> control);  // the same, for whoever doesn't know the screen's KeyFocus
  // A window has come that nobody asked for, or with a question that a quick press would answer unread. So the next
  // press only shows the mark. Where players wait for the window, the mark comes by itself after so many seconds, or
  // as soon as one steers.
  static void Surprise(float markIn = 0);

  void frame() override;
  void lateFrame() override;

 private:
  Vec2 readWay(bool withGames, float pushed) const;
  void steer();
  void stepEarly(Vec2 way);
  void claimSteering(bool on);
  void confirm(const std::string& button);
  void remember(Ref<Control> control);
  void forget(const Ref<Control>& control);
  void closeGaps(class KeyWays& ways);
  void settle();
  bool begin();
  void move(Vec2 way);
  float rank(const Control& control) const;
  bool slide(Vec2 way) const;
  void followWindows(bool isByKeys);
  void drawMark(const Canvas& canvas);

  struct Place {
    Ref<Control> control;
    Ref<ScrollView> list;
    Vec2 middle;  // on the screen
  };
  Ref<Control> focused_, led_;  // led_: the last that was suggested, until a touch
  std::vector<Place> places_;   // where it was, or was led to, in each window; the latest last
  Ref<Object> front_, window_;  // the frontmost window, and the last in which it had a place
  Ref<Object> drawn_;           // the frontmost window of the frame before
  KeyPress press_;
  Vec2 at_;            // where the mark was last, on the screen
  bool isOn_ = false;  // the mark is wanted: no touch has come since
  bool wasInWindow_ = false, wasHeld_ = false, hasSteering_ = false;
  float repeatIn_ = 0;
  bool isSurprised_ = false;  // by the window that stands there...
  float markIn_ = 0;          // ... and in which the mark comes by itself after so many seconds
};
