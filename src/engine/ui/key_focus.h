#pragma once
#include <string>

#include "engine/ui/controls.h"
#include "engine/ui/key_button.h"

// Lets keys and a pad do what a finger does: a mark goes from control to control, among those that no shade covers, and
// a button uses the marked one. The mark appears with the first move, and a touch takes it away.
class KeyFocus : public Component {
 public:
  Ref<UiRect> Mark;
  Ref<Label> Sign;           // tells the confirming key where the game's does something else
  std::string AxisX, AxisY;  // count always
  // The keys that steer the game count too in a window, and the game doesn't hear them there.
  std::string GameAxisX = "Horizontal", GameAxisY = "Vertical";
  std::string Confirm, GameConfirm;  // use the mark; where a window suggests none, the first press only shows it
  Picture FirstLook, LastLook;       // of the buttons on which the mark likes, and hates, to begin
  Picture Cross;                     // of the buttons to which keys that may still be walking don't lead
  bool IsForced = false;             // as if a window was open

  bool IsInWindow() const;  // no stick of the screen can be touched

  Ref<Control> Focused() const { return Mark && Mark->object().IsShown() ? focused_ : Ref<Control>(); }
  void Suggest(Ref<Control> control);      // the mark goes there; for who plays by touch, it would appear there
  static void Lead(Ref<Control> control);  // the same, for who hasn't got the screen's own

  void frame() override;
  void lateFrame() override;

 private:
  Vec2 readWay(bool withGames) const;
  void follow(Vec2 way);
  void begin();
  void move(Vec2 way);
  float rank(const Control& control) const;
  bool slide(Vec2 way) const;
  void followFingers();
  void steer();
  void claimSteering(bool on);
  void confirm(const std::string& button);
  void followWindows();

  Ref<Control> focused_, suggested_, touched_, covered_;
  KeyPress press_;
  Vec2 at_;  // where the mark was last, on the screen
  bool isShown_ = false, wasHeld_ = false, wasInWindow_ = false, hasSteering_ = false;
  bool isWalking_ = false;     // by the keys that steer the game
  bool hasOnlyShown_ = false;  // the push that lasts
  float repeatIn_ = 0, lostFor_ = 0, settlesIn_ = 0;
};
