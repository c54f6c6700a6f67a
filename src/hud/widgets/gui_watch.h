#pragma once
#include <string>

#include "engine/ui/graphics.h"

// The clock of the screen, in digits and with hands. The hands only ever go forward, a degree at a time.
class GUIWatch : public Component {
 public:
  Ref<Object> PinHour, PinMin;
  Ref<Label> textTime, TimeText;  // all game seconds, and "07:05"
  float Delay = 0.01f;            // between the steps of the hands

  static std::string convertText(int num);

  void frame() override;

 private:
  void moveHands(float hour, float minute);

  int minPin_ = 0, hourPin_ = 0;  // degrees
  float tmp_ = 0;
};

// The day, the month and what it is like, and a picture of what the sky does.
class GUIWeather : public Component {
 public:
  Ref<Label> TempText, DayText, MonthText, RainText;
  Ref<Image> SkyIcon;
  Picture Day, Night, Rain;

  void frame() override;
};
