#pragma once
#include <vector>

#include "engine/objects/component.h"

// The eye of the game. It follows the player or what it rides, looks a little ahead, turns to whatever the player deals
// with, and shakes when the ground does.
class SideScrollCamera : public Component {
 public:
  Vec3 Dir;  // its way in the last frame
  Ref<Object> FocusObject;
  Ref<Object> Cam2D;  // a child that stays in the plane of the world
  Vec3 CameraOffset{0, 0, -11}, PlayingOffset{0, 0, -11};
  float FocusSpeed = 10, PanDivision = 100;
  float PanSize = 5;
  float DelayPan = 50;  // frames the look ahead takes to settle
  float FocusCooldown = 0;

  void DirectFocus(Ref<Object> obj, Vec3 offset);
  void FocusPlayer(bool directed);
  void FocusingPlayer();
  void FocusPlayerDirected();
  void EnoughDirecting() { camDirected_ = false; }
  void EQ(float dura, float val);

  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  struct TimeShaker {
    float Duration = 0, Power = 0;
  };
  Ref<Object> playersObject() const;
  void startFocus(Ref<Object> target);
  void jump();
  void stopForOptions();
  void endDirecting();
  void returnToPlayer();
  void lookAhead();
  void follow();
  Vec3 withinBorders(Vec3 target) const;

  std::vector<TimeShaker> timeShaker_;
  Vec3 previousPosition_;
  bool camDirected_ = false;
  float timeDelay_ = 0, backToPalyerTmp_ = 0;
};
