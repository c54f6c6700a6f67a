#pragma once
#include <benchmark/benchmark.h>

#include <string>

#include "engine/drawing/painter_frame.h"
#include "engine/time/frame.h"

namespace bench {  // the game has figures of its own
// What `./bench` promises: a timing with a limit, either as a time or as a multiple of a bare baseline that is measured
// in the same run. Write both as usual benchmarks, then, beside them:
//   static const bool a = Figure{.name = "a message up four levels", .timing = "MessageUp", .mostNanoseconds =
//   200}.Add(); static const bool b = Figure{.name = "10,000 frame steps", .timing = "Steps", .baseline = "BareSteps",
//   .mostTimes = 1.5}.Add();
struct Figure {
  std::string name, timing, baseline;  // timing and baseline: names of benchmarks
  double mostNanoseconds = 0;          // for one iteration
  double mostTimes = 0;                // of the baseline
  bool Add() const;
};
// A figure that isn't a time, measured by an own function: bytes, pictures a second, draw calls.
struct Measure {
  std::string name, unit;
  double (*measure)();
  double limit = 0;
  bool atLeast = false;  // the limit is the least that is wanted, not the most
  bool Add() const;
};

inline double ProcessorMilliseconds() { return Painter::ProcessorSeconds() * 1000; }

// Runs and draws a frame. The answer is the game's own work in milliseconds: all but the graphics driver's.
inline double OwnFrame() {
  const double start = ProcessorMilliseconds();
  Frame::Run(true);
  return ProcessorMilliseconds() - start - Painter::LastCounts().driverSeconds * 1000;
}
}  // namespace bench
