#pragma once
#include <benchmark/benchmark.h>

#include <ctime>
#include <string>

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

// Of this thread, so that nothing else on the machine counts.
inline double ProcessorMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}
}  // namespace bench
