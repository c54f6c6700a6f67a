#pragma once
#include <string>

#include "engine/ui/controls.h"
#include "engine/ui/key_button.h"

// Lets keys and a pad do what a finger does: a mark goes from control to control, among those that no shade covers, and
// a button uses the marked one. The mark stands in every window while one plays by keys; a touch takes it away.
class KeyFocus : public Component {
 public:
  Ref<UiRect> Mark;
  Ref<Label> Sign;           // tells the confirming key where the game's does something else
  std::string AxisX, AxisY;  // count always
  // The keys that steer the game count too in a window, and the game doesn't hear them there.
  std::string GameAxisX = "Horizontal", GameAxisY = "Vertical";
  std::string Confirm, GameConfirm;  // use the mark; after a touch, the first press only shows it
  Picture FirstLook, LastLook;       // of the buttons on which the mark likes, and hates, to begin
  Picture Cross;                     // of the buttons to which keys that may still be walking don't lead

  bool IsInWindow() const;  // no stick of the screen can be touched, or a ring of signs is open

  Ref<Control> Focused() const { return Mark && Mark->object().IsShown() ? focused_ : nullptr; }
  void Suggest(Ref<Control> control);      // the mark goes there; for who plays by touch, it would appear there
  static void Lead(Ref<Control> control);  // the same, for who hasn't got the screen's own
  static void Surprise();  // a window has come that nobody asked for: the next press was meant for something else

  void frame() override;
  void lateFrame() override;

 private:
  Vec2 readWay(bool withGames, float pushed) const;
  void steer();
  void claimSteering(bool on);
  void confirm(const std::string& button);
  void remember(Ref<Control> control);
  void settle();
  bool begin();
  void move(Vec2 way);
  float rank(const Control& control) const;
  bool slide(Vec2 way) const;

  Ref<Control> focused_, led_;        // led_: the last that was suggested, until a touch
  std::vector<Ref<Control>> places_;  // where it was, or was led to, in each window; the latest last
  Ref<Object> front_, window_;        // the frontmost window, and the last in which it had a place
  Ref<Object> drawn_;                 // the frontmost of the last picture
  KeyPress press_;
  Vec2 at_;            // where the mark was last, on the screen
  bool isOn_ = false;  // no touch came after it
  bool wasInWindow_ = false, wasHeld_ = false, hasSteering_ = false;
  float repeatIn_ = 0;
};
