#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/base/numbers.h"
#include "engine/storage/save_store.h"

namespace {
const std::string file = std::filesystem::temp_directory_path() / "storage_bench_save";

void removeFiles() {
  for (const char* end : {"", ".last"}) std::filesystem::remove(file + end);
}
}  // namespace

// 5,000 values changed and safely in the file, the wait for the disk included.
static void SaveFiveThousandKeys(benchmark::State& state) {
  {
    SaveStore store;
    store.Open(file, "secret");
    int round = 0;
    for (auto _ : state) {
      round++;
      for (int i = 0; i < 5000; i++)
        store.Set(Str("4F8A2C_KEY_", i), i % 3 ? SaveStore::Value(round) : Str("text ", round));
      if (!store.Write()) state.SkipWithError("the disk refused");
    }
  }
  removeFiles();
}
BENCHMARK(SaveFiveThousandKeys)->Unit(benchmark::kMillisecond);

// What a frame spends on it: the file is written on the side.
static void FrameThatSavesFiveThousandKeys(benchmark::State& state) {
  {
    SaveStore store;
    store.Open(file, "secret");
    for (int i = 0; i < 5000; i++) store.Set(Str("4F8A2C_KEY_", i), i);
    int round = 0;
    for (auto _ : state) {
      store.Set("round", ++round);
      store.frameEnd();
      state.PauseTiming();
      store.Write();
      state.ResumeTiming();
    }
  }
  removeFiles();
}
BENCHMARK(FrameThatSavesFiveThousandKeys)->Unit(benchmark::kMillisecond)->Iterations(100);
