#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

// A place changes with the calendar and with what the player has done. Each of these reads one condition and shows or
// hides the objects that it names.

// Festival things, in their months.
class ShowOnMonth : public Component {
 public:
  std::vector<int> MonthToShows;      // 1 to 12
  int DayIn = 1, DayOut = 30;         // both count
  float TimeStart = 0, TimeEnd = 24;  // hours: from the first, over midnight, to the second
  bool AllTime = true;
  std::vector<Ref<Object>> TargetObjects;

  void started() override;
  void frame() override;

 private:
  bool isItsTime() const;
};

// Festival clothes.
class ShowOnMonthShirt : public Component {
 public:
  int MonthToShow = 1;
  int DayIn = 0, DayOut = 30;  // the last doesn't count
  std::vector<Ref<Object>> Elements;

  void created() override;
  void frame() override;
};

// After an event of the story, or until it.
class ShowIfEvented : public Component {
 public:
  std::string Evented;
  bool Show = true;  // false: until it
  std::vector<Ref<Object>> ObjectsTarget;

  void frame() override;
};

// Once somebody of that key was beaten.
class ShowIfKilled : public Component {
 public:
  std::string Key;
  bool Show = true;  // its opposite holds until the first look into the quest log
  std::vector<Ref<Object>> ObjectsTarget;

  void enabled() override;
  void lateFrame() override;
};

// Switches an object once a quest runs, or is done. It never switches back while the scene lasts.
class ShowWhenQuest : public Component {
 public:
  std::string InCompleteKey, CompleteKey;
  bool OnUpdate = false;  // false: it looks only as the scene begins
  Ref<Object> OBJ;        // none: the first child
  bool Enabled = false;
  bool UntilMet = false;  // a running quest that only waits to be thanked for doesn't count

  void started() override;
  void frame() override;

 private:
  bool isDue() const;

  int looks_ = 0;
};

// Switches things when the chief of Antenna Peak has fallen.
class RemoveIfBossKilled : public Component {
 public:
  std::vector<Ref<Object>> Objects;
  bool IsEnabled = false;

  void started() override { frame(); }
  void frame() override;
};

// Its object lasts only so long.
class RemoveOnTime : public Component {
 public:
  float DelayToRemove = 3;
  void started() override { object().Destroy(DelayToRemove); }
};

// Hides its object when it gets above something that bars the way.
class RemoveAfterBlocked : public Component {
 public:
  void frame() override;
};

// Tells another object of the scene that this one has died.
class AfterKilled : public Component {
 public:
  std::string TargetName, Method;
  void OnDead();
};

// Hides its object from players who want no blood.
class ShowIfHasBlood : public Component {
 public:
  void enabled() override;
};

// Switches things a moment after the start.
class EnableGroupDelay : public Component {
 public:
  std::vector<Ref<Object>> Objects;
  bool Enable = true;
  float Delay = 1;
  bool Actived = false;

  void started() override;
};
