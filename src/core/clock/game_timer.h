#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

// One month of the world's year.
struct MonthPreset {
  int Day = 0;  // how many days it has
  float RainRate = 0, Temperature = 0;
  std::string MonthName, MonthNameENG;

  const std::string& NameNow() const;  // in the player's language
};

// The date and the time of day, for everybody to read.
struct GameDate {
  float Time = 0;         // share of the day, above 0 and up to 1
  float deltaHour = 0;    // 0 to 24, with its fraction
  float deltaMinute = 0;  // within the hour, with its fraction
  int Day = 0, Month = 0, Year = 0;
  int FirstDayOnMonth = 0;  // weekday, 0 to 6
  std::vector<MonthPreset> Preset;

  float Hour() const { return deltaHour; }
  float Minute() const { return deltaMinute; }
  void ToDate(float time) { Time = time; }
  int ShownDay() const { return Day > 0 ? Day : 1; }  // the first month counts from 0, people from 1
  std::string Clock() const;                          // "07:05"
  const MonthPreset* MonthNow() const {               // none outside the table
    return Month >= 0 && Month < static_cast<int>(Preset.size()) ? &Preset[static_cast<size_t>(Month)] : nullptr;
  }
};

// By the clock of the world; never where there is none.
bool IsNight();

// The clock of the world. It counts whole game seconds while somebody plays and nothing is paused, tells the date from
// them, announces each new day, and lets sleep and travel skip ahead.
class GameTimer : public Component {
 public:
  int64_t StartGameTime = 7;  // of a new character
  int64_t GameTime = 0;       // game seconds since the world began
  float TimePassed = 0;       // of these, skipped since the start of the game
  float SecPerDay = 600;
  int MaxDayOfYear = 0;
  GameDate WorldDate;
  float TotalDays = 0, TotalYears = 0;
  float StartYears = 2531;
  int MonthInYear = 0, DayInYear = 0, DayInMonth = 0;
  int lastDay = 0;
  std::vector<Sound> ChikenSound;
  std::vector<std::string> SecText, MinText, DayText, HourText, UseTime;  // English, Thai

  void DateUpdate();
  int GetMonth(int day) const;
  int GetDayInMonth(int totalDay, int month) const;
  int GetMaxDayOfYear() const;
  float GetYear(int64_t totalsec) const;
  static bool IsPassedTime(float) { return true; }

  void TimeTravel(float time);  // game seconds
  void NextDay();
  void NextMonth();
  void SleepHours();
  void TimePassedFC(float time);  // what is planted and who follows grow older

  void SaveTime(float later = 0);
  bool LoadTime();
  void ChickenCall();
  std::string SecToRealDate(float second) const;
  void OnNextDay();
  void OnStartGame();

  void started() override;
  void frame() override;

 private:
  void skip(float amount);
  void skipAndAgeNPCs(float amount);
  void announceNextDay();
  Routine chickenCall();

  double lastTick_ = 0;
};
