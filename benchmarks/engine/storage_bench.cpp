#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/base/numbers.h"
#include "engine/storage/save_store.h"
#include "figures.h"

using bench::Figure;
using bench::Measure;

namespace {
constexpr int kKeys = 5000;

// A store in a file that vanishes with it.
struct Bench {
  std::string file = std::filesystem::temp_directory_path() / "storage_bench_save";
  SaveStore store;
  std::vector<std::string> keys;
  int round = 0;

  Bench() {
    store.Open(file, "secret");
    for (int i = 0; i < kKeys; i++) keys.push_back(Str("6A1F03B2-1C-3D09F_KEY", i));
  }
  ~Bench() {
    store.Write();
    for (const char* end : {"", ".last"}) std::filesystem::remove(file + end);
  }
  void changeAll() {
    round++;
    for (size_t i = 0; i < keys.size(); i++) store.Set(keys[i], i % 3 ? SaveStore::Value(round) : Str("text ", round));
  }
};

// By the clock on the wall: the wait for the disk counts.
double millisecondsUntilSafe() {
  Bench bench;
  double best = 1e9;
  for (int i = 0; i < 20; i++) {
    auto begin = std::chrono::steady_clock::now();
    bench.changeAll();
    if (!bench.store.Write()) return 1e9;
    best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
  }
  return best;
}

double mostWritesAFrame() {
  Bench bench;
  double most = 0;
  for (int frame = 0; frame < 30; frame++) {
    const int before = bench.store.WritesBegun();
    for (int i = 0; i < 10; i++) bench.changeAll();
    bench.store.frameEnd();
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    const int writes = bench.store.WritesBegun() - before;
    most = std::max(most, static_cast<double>(writes));
  }
  return most;
}
}  // namespace

// What the frame itself spends on a save: the file is written on the side.
static void FrameThatSaves(benchmark::State& state) {
  Bench bench;
  for (auto _ : state) {
    state.PauseTiming();
    bench.store.Write();
    bench.changeAll();
    state.ResumeTiming();
    bench.store.frameEnd();
  }
}
BENCHMARK(FrameThatSaves)->Iterations(100);

static const bool added =
    Measure{.name = "5,000 keys changed and safely in the file",
            .unit = "ms",
            .measure = millisecondsUntilSafe,
            .limit = 10}
        .Add() &&
    Measure{
        .name = "writes in a frame that changes them ten times", .unit = "", .measure = mostWritesAFrame, .limit = 1}
        .Add() &&
    Figure{.name = "a frame that saves 5,000 keys", .timing = "FrameThatSaves", .mostNanoseconds = 2e6}.Add();
