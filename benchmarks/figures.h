#pragma once
#include <cstdlib>
#include <functional>
#include <string>

#include "engine/drawing/painter_frame.h"
#include "engine/time/frame.h"

namespace bench {  // the game has figures of its own
// What `./bench` promises: a figure, and the most that it may be. Each is measured in a process of its own.
struct Measure {
  std::string name, unit;
  double (*measure)();
  double limit = 0;
  bool Add() const;
};

// Milliseconds that this thread has just worked, as they would be on a machine that does the yardstick in 0.1 ms. That
// is a piece of bare work, timed here and now: what slows the one slows the other.
double Fair(double milliseconds);
// The middle one of so many.
double Usual(int times, const std::function<double()>& measure);

inline double ProcessorMilliseconds() { return Painter::ProcessorSeconds() * 1000; }

inline double TimeOf(const std::function<void()>& work) {
  const double start = ProcessorMilliseconds();
  work();
  return Fair(ProcessorMilliseconds() - start);
}

// How many times as long some work takes as the same done barely, both in turn.
inline double TimesBare(const std::function<void()>& work, const std::function<void()>& bare) {
  return Usual(1000, [&] { return TimeOf(work) / TimeOf(bare); });
}

// The game's own work in a frame that is drawn: all but the graphics driver's.
inline double OwnFrame(const std::function<void()>& draw = [] { Frame::Run(true); }) {
  const double start = ProcessorMilliseconds();
  draw();
  return Fair(ProcessorMilliseconds() - start - Painter::LastCounts().driverSeconds * 1000);
}

// The mean, so that what is done now and then counts as well.
inline double MeanFrame(int frames) {
  double time = 0;
  for (int i = 0; i < frames; ++i) time += OwnFrame();
  return time / frames;
}

// A driver that is started after this really draws, and on this very thread.
inline void DrawHere() {
  unsetenv("LP_NO_RAST");
  setenv("LP_NUM_THREADS", "0", 1);
}
}  // namespace bench
