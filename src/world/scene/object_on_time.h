#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

class NPCCharacter;

// Hours of the day, both ends included; with Start after End they reach over midnight.
struct Hours {
  float Start = 0, End = 0;
  std::vector<int> Days;  // of the month; none: every day

  bool HasHour() const;
  bool AreNow() const;
};

struct NPCTime : Hours {
  std::string NPCKey;
  bool Paused = false;
};

struct ObjectTime : Hours {
  Ref<Object> Obj;
};

// The timetable of a scene: shows and hides its people and things by the clock. Nobody leaves in the middle of a talk.
// The hours of people whom the map tells of come from the NPCManager; more can be added here.
class ObjectOnTime : public Component {
 public:
  std::vector<NPCTime> TimeStay, TimeNotStay;
  std::vector<ObjectTime> TimeObjectStay;

  bool IsOnTime(std::string_view key) const;  // by the hour alone; who has no row always is
  void SetPause(std::string_view key, bool pause);

  void started() override;
  void lateFrame() override;

 private:
  bool isStayOnTime(std::string_view key) const;
  bool isNotStayOnTime(std::string_view key) const;
  void show(std::string_view key, bool present);

  std::vector<Ref<NPCCharacter>> people_;  // who comes later has no hours
};

// Switches things by one span of hours, whose ends are outside it.
class ObjectEnableOnTime : public Component {
 public:
  std::vector<Ref<Object>> Objects;
  float TimeStart = 0, TimeEnd = 0;
  bool Enabled = false;  // what they are within it

  void started() override;
  void frame() override;
};
