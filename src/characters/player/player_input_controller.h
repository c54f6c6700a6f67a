#pragma once
#include <vector>

#include "engine/input/input.h"

class PlayerCharacter;

// Turns touches, keys and pads into what the player does, on foot and in the saddle. It also pauses the game while a
// panel is open.
class PlayerInputController : public Component {
 public:
  Ref<PlayerCharacter> character;
  Vec2 AxisAddmore;  // movement added from outside, each frame
  float targetAxis = 1;
  float timeDelayInput = 0;  // seconds without jumping, and without walking away from an open menu

  void ApplyDash(Vec2 power, float time);
  void SetAxis(Vec2 dir);
  void MustStop();
  void DirectlyControl(Vec2 newAxis);
  void FlipTo(int dir);
  // The player has used something, or come through a door, and taps on and on there.
  bool IsTappingOn() const;
  void OnUsed();
  static bool IsPointerOverUIElement();
  static bool ClickOnUI() { return bool(GetClickAtUI()); }
  static Ref<Object> GetClickAtUI();  // a part of the interface that stands in the world

  void started() override;
  void lateFrame() override;

 private:
  void runDash();
  void pauseGame();
  void readStick();
  void walkAwayFromOptions();
  bool pressButtons();  // false: the player stood up, and that was all
  void jump();
  void hit();
  void steer();
  void walk();
  void standUp();
  void closeNpcPanels();
  void listenForPause();
  void noteSign(Vec2 screen);
  void pick();
  void beginTouch(const Input::Finger& finger);
  Ref<Object> thingAt(Vec2 screen) const;
  void tapNothing(const Input::Finger& finger);

  Vec2 axis, dashPower;
  inline static Vec2 signTappedAt_;  // pixels; static, for beyond a door there is another player, who asks for it
  float delayFlip = 0, timeDashed = 0, delayPress = 0, timeTmpMoveToClose = 0;
  float sinceTap_ = 0;  // seconds since the last tap there, or since this place opened
  float pause_ = 1.5f;  // seconds that end the tapping; long at first, for whoever waits for a place taps slowly
  // These can still choose a thing in the world: they came down in this place, on no button, and have chosen no sign.
  std::vector<int> freeFingers_;
  bool IsMustStop = false, touching_ = false, touchedBefore_ = false;
};
