#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

// Things that swing, bob, grow and wobble where they stand.

// The wind in a plant. It is what the advanced shader adds to a picture: with the simple one, plants stand still.
class Sway : public Component {
 public:
  float Degrees = 2, Seconds = 4;
  void started() override;
  void frame() override;
};

// Swings about where it hangs, and keeps its last swing while the game is paused.
class LoopRotationAbit : public Component {
 public:
  std::vector<::Sound> Sound;  // one of them, once, after a second
  float Speed = 3;
  float Size = 1;    // 50 is a degree to either side
  float Offset = 0;  // degrees

  void started() override;
  void physicsStep() override;

 private:
  Vec3 rest_;
  float target_ = 0;
};

// Floats and rocks: a boat, a lily pad, a gull in the air.
class WaveUpDown : public Component {
 public:
  float SpeedMin = 1, SpeedMax = 5;
  float AngleSpeed = 1, AngleSize = 0.01f;
  float Size = 1;  // units a frame
  float RandomSizeY = 1.5f, Divide = 1000;

  void enabled() override;
  void lateFrame() override;

 private:
  float yTmp_ = 0, speed_ = 0;
};

// Starts at a blow, and settles again.
class HitEffect : public Component {
 public:
  float SizeAfterHit = 1.1f;
  float RotationPower = 5;  // degrees
  Vec3 Pivot;

  void OnHit();

  void enabled() override;
  void frame() override;

 private:
  Vec3 restScale_;
  float restTurn_ = 0;
};

// Appears with a sound and grows to its size.
class StartDot : public Component {
 public:
  Vec3 ScaleTarget;
  Sound StartSFX;
  bool MonoSound = false;  // heard everywhere alike
  float Speed = 0.5f;      // share of the way a frame

  void enabled() override;
  void frame() override { object().SetScale(Lerp(object().Scale(), ScaleTarget, Speed)); }
};
