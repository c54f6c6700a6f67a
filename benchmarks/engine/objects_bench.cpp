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

using bench::Measure, bench::TimeOf, bench::Usual;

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

namespace {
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
std::unique_ptr<Plain> makePlain(bool idle) {
  if (idle) return std::make_unique<Idle>();
  return std::make_unique<Counting>();
}

double timesBareSteps() {
  constexpr int kThings = 10000;
  std::vector<std::unique_ptr<Plain>> things;
  for (int i = 0; i < kThings; ++i) Object::Make("Thing")->Add<Stepper>();
  for (int i = 0; i < kThings; ++i) things.push_back(makePlain(World::Get().Roots().empty()));
  World::Get().RunStarts();
  return bench::TimesBare([] { World::Get().RunPass(Step::Frame); },
                          [&] {
                            for (auto& thing : things) thing->frame();
                          });
}

double timesBareCalls() {
  constexpr int kMessages = 10000;
  Ref<Object> at;
  std::vector<std::unique_ptr<Plain>> things;
  for (int i = 0; i < 15; ++i) {
    if (i % 3 == 0) at = Object::Make("Level", at);
    at->Add<Listener>();
    things.push_back(makePlain(World::Get().Roots().empty()));
  }
  return bench::TimesBare(
      [&] {
        for (int i = 0; i < kMessages; ++i) at->SendUpward("OnHit", 1);
      },
      [&] {
        for (int i = 0; i < kMessages; ++i)
          for (auto& thing : things) thing->frame();
      });
}

// How much longer a search for ten wanted ones takes when there are others, which must cost nothing.
double timesAmongOthers(size_t (*search)()) {
  for (int i = 0; i < 10; ++i) {
    Ref<Object> wanted = Object::Make("Wanted");
    wanted->Add<Listener>();
    wanted->SetTag("Enemy");
  }
  auto time = [&] {
    return Usual(1000, [&] {
      return TimeOf([&] {
        for (int i = 0; i < 10000; ++i)
          if (search() != 10) std::puts("not all were found");
      });
    });
  };
  const double alone = time();
  for (int i = 0; i < 10000; ++i) Object::Make("Other")->Add<Stepper>();
  return time() / alone;
}

double sceneOf2000() {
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
  DataFiles::SetFolder(folder);
  auto load = [] {
    Scenes::Load("large");
    Frame::Run(false);
  };
  load();
  const double time = Usual(100, [&] { return TimeOf(load); });
  std::filesystem::remove_all(folder);
  return time;
}
}  // namespace

static const bool added =
    Measure{"10,000 components with a frame step, against bare ones", "times", timesBareSteps, 2}.Add() &&
    Measure{"a message up to 15 components, against bare calls", "times", timesBareCalls, 7.5}.Add() &&
    Measure{"10 of a class among 10,000 others", "times",
            [] { return timesAmongOthers([] { return Find::All<Listener>().size(); }); }, 1.5}
        .Add() &&
    Measure{"10 with a tag among 10,000 others", "times",
            [] { return timesAmongOthers([] { return Find::Tagged("Enemy").size(); }); }, 1.5}
        .Add() &&
    Measure{"a scene of 2,000 objects, after the first time", "ms", sceneOf2000, 5.5}.Add();
