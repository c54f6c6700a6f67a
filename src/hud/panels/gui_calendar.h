#pragma once
#include <string>

#include "engine/ui/graphics.h"

// One day on the calendar.
class GUIDayInstance : public Component {
 public:
  Ref<Label> DayNum;
};

// The present month as a grid of days, a column for each day of the week, with today marked; and what the month is
// like.
class GUICalendar : public Component {
 public:
  Ref<GUIDayInstance> DayInstance;  // templates of a day, and of the mark on today
  Ref<Object> Marker;
  Ref<Object> Canvas;
  Ref<Label> DayInfo, TimeInfo, TempInfo, WeatherInfo;
  int Day = 31;     // how many the month has
  float Space = 3;  // between days

  void Reload();
  void clearCanvas();

  void frame() override;

 private:
  int shownDay_ = -1, shownMonth_ = -1;
};

// The window of the calendar: whenever it opens, the month is drawn anew.
class OpenCalendar : public Component {
 public:
  Ref<GUICalendar> CalendarGUIObj;

  void enabled() override;
};
