#include <filesystem>
#include <fstream>
#include <memory>

#include "engine/app.h"
#include "engine/base/log.h"
#include "engine/data/data_files.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/objects/world.h"
#include "engine/time/frame.h"
#include "figures.h"

using bench::Figure;

class Stepper : public Component {
 public:
  int Count = 0;
  void frame() override { ++Count; }
};
DESCRIBE(Stepper, Component) {}
class Listener : public Component {
 public:
  int Heard = 0;
  void OnHit(int amount) { Heard += amount; }
};
DESCRIBE(Listener, Component) { METHODS(OnHit) }

// The compiler must not see through these calls, as it can't in the game.
struct Plain {
  virtual ~Plain() = default;
  virtual void frame() = 0;
  char asLarge[sizeof(Component)];
};
struct Counting : Plain {
  int count = 0;
  void frame() override { ++count; }
};
struct Idle : Plain {
  void frame() override {}
};
static std::unique_ptr<Plain> MakePlain(bool idle) {
  if (idle) return std::make_unique<Idle>();
  return std::make_unique<Counting>();
}
static void BareSteps(benchmark::State& state) {
  std::vector<std::unique_ptr<Plain>> things;
  for (int i = 0; i < 10000; ++i) things.push_back(MakePlain(state.max_iterations == 0));
  for (auto _ : state)
    for (auto& thing : things) thing->frame();
}
BENCHMARK(BareSteps);

static void Steps(benchmark::State& state) {
  for (int i = 0; i < 10000; ++i) Object::Make("Thing")->Add<Stepper>();
  World::Get().RunStarts();
  for (auto _ : state) World::Get().RunPass(Step::Frame);
  Frame::Stop();
}
BENCHMARK(Steps);
static const bool steps =
    Figure{.name = "10,000 components with a frame step", .timing = "Steps", .baseline = "BareSteps", .mostTimes = 1.5}
        .Add();

static void MessageUp(benchmark::State& state) {
  Ref<Object> at;
  for (int level = 0; level < 5; ++level) {
    at = Object::Make("Level", at);
    for (int i = 0; i < 3; ++i) at->Add<Listener>();
  }
  for (auto _ : state) at->SendUpward("OnHit", 1);
  Frame::Stop();
}
BENCHMARK(MessageUp);
static const bool message =
    Figure{.name = "a message up four levels, three components each", .timing = "MessageUp", .mostNanoseconds = 200}
        .Add();

// 10 wanted ones among as many others as the name says: the others must cost nothing.
static void Search(benchmark::State& state, int others, bool byTag) {
  for (int i = 0; i < others; ++i) Object::Make("Other")->Add<Stepper>();
  for (int i = 0; i < 10; ++i) {
    Ref<Object> wanted = Object::Make("Wanted");
    wanted->Add<Listener>();
    wanted->SetTag("Enemy");
  }
  for (auto _ : state) {
    if (byTag)
      benchmark::DoNotOptimize(Find::Tagged("Enemy"));
    else
      benchmark::DoNotOptimize(Find::All<Listener>());
  }
  Frame::Stop();
}
static void ClassAmongNone(benchmark::State& state) { Search(state, 0, false); }
static void ClassAmong10000(benchmark::State& state) { Search(state, 10000, false); }
static void TagAmongNone(benchmark::State& state) { Search(state, 0, true); }
static void TagAmong10000(benchmark::State& state) { Search(state, 10000, true); }
BENCHMARK(ClassAmongNone);
BENCHMARK(ClassAmong10000);
BENCHMARK(TagAmongNone);
BENCHMARK(TagAmong10000);
static const bool searches = Figure{.name = "10 of a class among 10,000 others",
                                    .timing = "ClassAmong10000",
                                    .baseline = "ClassAmongNone",
                                    .mostTimes = 1.3}
                                 .Add() &&
                             Figure{.name = "10 with a tag among 10,000 others",
                                    .timing = "TagAmong10000",
                                    .baseline = "TagAmongNone",
                                    .mostTimes = 1.3}
                                 .Add();

static void SceneOf2000(benchmark::State& state) {
  std::filesystem::path folder = std::filesystem::temp_directory_path() / "quorvel_bench";
  std::filesystem::create_directories(folder / "scenes");
  std::filesystem::create_directories(folder / "templates");
  std::ofstream(folder / "templates/Palm.json")
      << R"({"Stepper": {}, "children": [{"name": "Crown", "Listener": {}}]})";
  std::ofstream scene(folder / "scenes/large.json");
  scene << "{\"objects\": [";
  for (int i = 0; i < 1000; ++i)
    scene << (i ? "," : "") << "{\"from\": \"Palm\", \"name\": \"Palm " << i << "\", \"at\": [" << i
          << ", 2.5, 1], \"scale\": 1.2}\n";
  scene << "]}";
  scene.close();
  std::string before = DataFiles::Path("");
  DataFiles::SetFolder(folder);
  Scenes::Load("large");
  Frame::Run(false);
  for (auto _ : state) {
    Scenes::Load("large");
    Frame::Run(false);
  }
  Frame::Stop();
  DataFiles::SetFolder(before);
  std::filesystem::remove_all(folder);
}
BENCHMARK(SceneOf2000)->Unit(benchmark::kMillisecond);
static const bool scene =
    Figure{.name = "a scene of 2,000 objects, after the first time", .timing = "SceneOf2000", .mostNanoseconds = 50e6}
        .Add();
