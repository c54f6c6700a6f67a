#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class AIController;
class DangerMark;
class NPCCharacter;

// Leap: onto where the player stood. Charge: past there, through everybody. Quake: around itself, on both sides.
// Rain: things fall where the player is and beside. Call: others come to help.
enum class MoveKind { Leap, Charge, Quake, Rain, Call };

// What a great foe does besides its blow, every few seconds of a fight. The ground where it will hurt is marked first,
// long enough to step aside.
class SecondMove : public Component {
 public:
  MoveKind Kind = MoveKind::Quake;
  float Every = 9;                 // seconds of fighting between two of them
  float Warning = 1.3f;            // for which the ground is marked
  float Reach = 2;                 // of a mark to each side; of a charge: how far past the player
  float Share = 0.3f;              // of the full health of whoever is still there
  int Count = 1;                   // marks side by side, or those who come
  float Pause = 0.35f;             // between the marks of a rain
  float Range = 12;                // as near as this must the player be
  std::string Gesture = "windup";  // the figure's movement while it warns
  std::vector<Sound> Shout, Crash;
  Ref<Object> Mark, Burst;  // templates: the red ground, and what bursts there
  Ref<Object> Thing;        // what falls, or who comes

  bool IsUnderWay() const { return phase_ != Phase::Waiting; }

  void physicsStep() override;
  void frame() override;
  void disabled() override;

 private:
  enum class Phase { Waiting, Warning, Moving };
  struct Spot {
    Ref<DangerMark> Mark;
    Ref<Object> Falling;
    float Left = 0;  // seconds
  };

  bool mayBegin() const;
  void begin();
  void warn();
  void mark(float from, float to, float after);
  void call() const;
  void act();
  void move();
  void end();
  void fall(Spot& spot);
  void strike(float from, float to);
  float groundAt(float x) const;

  Phase phase_ = Phase::Waiting;
  std::vector<Spot> spots_;
  std::vector<Ref<Object>> struck_;  // by this move
  float wait_ = 0, time_ = 0, startX_ = 0, endX_ = 0;
  Ref<NPCCharacter> self_;
  Ref<AIController> brain_;
};
