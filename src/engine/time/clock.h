#pragma once
#include <cstdint>

// The engine's time. The game's own pause is another thing: time runs on while a panel is open.
namespace Clock {
inline constexpr float kFrame = 1.0f / 60;  // every game frame, whatever the screen does
inline constexpr float kPhysicsStep = 0.02f;

double Ticks();      // seconds of the device, which go on by themselves: to measure how long something takes
double Now();        // scaled seconds since the start
double RealNow();    // seconds since the start, never scaled
double SceneTime();  // scaled seconds since the present scene was loaded
float FrameTime();   // scaled length of this frame; inside physicsStep that of the step
float RealFrameTime();
uint64_t Frame();  // counts frames
float Scale();
void SetScale(float scale);  // 0 stops scaled time, physics and waits for seconds

// How many pictures a second are drawn at most, 0 for the screen's own rate. Game frames stay 60 a second.
int PicturesPerSecond();
void SetPicturesPerSecond(int most);

// The device's date and time. Tests and --date set another.
struct Date {
  int year = 2000, month = 1, day = 1, hour = 0, minute = 0, second = 0;
};
Date Today();
void SetToday(const Date& date);
void SceneChanged();  // the engine tells that a new scene begins
int64_t UnixTime();
}  // namespace Clock
