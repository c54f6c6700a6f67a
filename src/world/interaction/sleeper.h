#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class PlayerCharacter;

// A place to lie down. The player stays until it wants to walk away.
class Sleeper : public Component {
 public:
  Ref<Object> Pointer;   // where the player lies
  Ref<Object> Collider;  // shown while somebody lies there
  int SleepDir = 1;      // 1: faces left, -1: right
  bool Sleeped = false;

  void Select();
  void GetUp();

  void enabled() override { Show(Collider, false); }
  void disabled() override;
  void lateFrame() override;

 private:
  void hold(PlayerCharacter& player);
  Routine wokeUpDelay();
  void letGo();
  bool isWaking_ = false;
};

// What a bed offers to who lies there: to fall asleep; and to get up, once another sleep would eat the day.
class Bedtime : public Component {
 public:
  Picture UpIcon;

  static bool EndsInTheMorning();  // a sleep that begins now
  bool IsOver() const { return hasSlept_ && !EndsInTheMorning(); }
  void GetUp();

  void enabled() override { hasSlept_ = false; }
  void frame() override;

 private:
  bool hasSlept_ = false;
  int64_t lastSeen_ = 0;  // in game seconds
  Picture sleepIcon_;
};

// Beside a text over a bed: says when one would wake who falls asleep now, and warns whoever would wake in the dark.
class WakingHour : public Component {
 public:
  std::string Usual, TooEarly;     // <HOUR> stands for the hour
  std::string Awake;               // in place of the warning, for who has just slept here
  std::vector<std::string> Hours;  // the names of all 24

  void frame() override;
};
