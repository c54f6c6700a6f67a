#include "engine/time/clock.h"

#include <chrono>
#include <ctime>
#include <optional>

#include "engine/time/clock_steps.h"

namespace {
struct Times {
  double now = 0, real = 0, sceneStart = 0;
  float scale = 1, frame = Clock::kFrame, realFrame = Clock::kFrame;
  bool inPhysics = false;
  uint64_t frames = 0;
  int pictures = 0;
  std::optional<std::time_t> chosenDay;  // seconds; counts on with real time
  double chosenAt = 0;
};
Times times;
}  // namespace

double Clock::Ticks() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
double Clock::Now() { return times.now; }
double Clock::RealNow() { return times.real; }
double Clock::SceneTime() { return times.now - times.sceneStart; }
float Clock::FrameTime() { return times.inPhysics ? kPhysicsStep : times.frame; }
float Clock::RealFrameTime() { return times.realFrame; }
uint64_t Clock::Frame() { return times.frames; }
float Clock::Scale() { return times.scale; }
void Clock::SetScale(float scale) { times.scale = scale < 0 ? 0 : scale; }
int Clock::PicturesPerSecond() { return times.pictures; }
void Clock::SetPicturesPerSecond(int most) { times.pictures = most < 0 ? 0 : most; }

int64_t Clock::UnixTime() {
  if (times.chosenDay) return *times.chosenDay + static_cast<int64_t>(times.real - times.chosenAt);
  return static_cast<int64_t>(std::time(nullptr));
}
Clock::Date Clock::Today() {
  std::time_t now = static_cast<std::time_t>(UnixTime());
  std::tm t{};
  localtime_r(&now, &t);
  return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec};
}
void Clock::SetToday(const Date& d) {
  std::tm t{};
  t.tm_year = d.year - 1900;
  t.tm_mon = d.month - 1;
  t.tm_mday = d.day;
  t.tm_hour = d.hour;
  t.tm_min = d.minute;
  t.tm_sec = d.second;
  t.tm_isdst = -1;
  times.chosenDay = std::mktime(&t);
  times.chosenAt = times.real;
}

void ClockSteps::BeginFrame() {
  ++times.frames;
  times.frame = Clock::kFrame * times.scale;
  times.now += static_cast<double>(times.frame);
  times.real += static_cast<double>(Clock::kFrame);
}
void ClockSteps::InPhysics(bool on) { times.inPhysics = on; }
void ClockSteps::Reset() { times = Times{}; }
void Clock::SceneChanged() { times.sceneStart = times.now; }
