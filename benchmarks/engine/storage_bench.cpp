#include <algorithm>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <thread>

#include "engine/base/numbers.h"
#include "engine/storage/save_store.h"
#include "figures.h"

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

// Without the wait for the disk.
double untilSafe() {
  Bench bench;
  bool isSafe = true;
  auto change = [&] {
    bench.changeAll();
    isSafe &= bench.store.Write();
  };
  const double time = bench::Usual(50, [&] { return bench::TimeOf(change); });
  return isSafe ? time : INFINITY;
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

// What the frame itself spends on a save: the file is written on the side.
double frameThatSaves() {
  Bench bench;
  return bench::Usual(100, [&] {
    bench.store.Write();
    bench.changeAll();
    return bench::TimeOf([&] { bench.store.frameEnd(); });
  });
}
}  // namespace

static const bool added = Measure{"5,000 keys changed and put into the file", "ms", untilSafe, 3.6}.Add() &&
                          Measure{"writes in a frame that changes them ten times", "", mostWritesAFrame, 1}.Add() &&
                          Measure{"a frame that saves 5,000 keys", "ms", frameThatSaves, 1.1}.Add();
