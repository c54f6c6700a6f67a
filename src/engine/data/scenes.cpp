#include "engine/data/scenes.h"

#include <algorithm>

#include "engine/base/listeners.h"
#include "engine/base/log.h"
#include "engine/data/data_files.h"
#include "engine/data/data_place.h"
#include "engine/data/scene_changes.h"
#include "engine/data/template_store.h"
#include "engine/data/templates.h"
#include "engine/data/tree_reader.h"
#include "engine/objects/world.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"

namespace {
using Objects = std::vector<std::unique_ptr<Object>>;

// One file of a scene: scenes/NAME.json itself, or one of those in the folder scenes/NAME.
struct SceneFile {
  std::unique_ptr<Data> document;
  std::unique_ptr<TreeReader> reader;
};

// A scene that is being read. Its objects are built a few at a time and don't live until it is opened.
struct Opening {
  struct Description {
    const Data* data;
    TreeReader* reader;
  };
  std::string name;
  std::vector<SceneFile> files;
  std::vector<Description> descriptions;
  Objects objects;
  bool inBackground = false, isWhole = false;
};

enum class Moment { Opening, Loaded };

struct State {
  std::string current;
  std::vector<std::string> list;
  bool listKnown = false;
  std::unique_ptr<Opening> opening;
  bool waitsForStarts = false;
  int slice = 0;  // SceneChanges::SliceBy
  Listeners<Moment, const std::string&> listeners;
};
State& Now() {
  static State state;
  return state;
}
constexpr double kShareOfFrame = 0.003;  // seconds of a frame that reading in the background may take

void addFile(Opening& o, const std::string& path) {
  SceneFile& file = o.files.emplace_back(SceneFile{DataFiles::Load(path), std::make_unique<TreeReader>(path)});
  if (!file.document) return;
  for (const auto& [key, value] : file.document->members) {
    if (key != "objects")
      file.reader->Fail(value, Str("only \"objects\" at the top of a scene, not \"", key, "\""));
    else
      for (const Data& description : value.items) o.descriptions.push_back({&description, file.reader.get()});
  }
}

// Goes on reading until the time is over, or so many things are there, or everything is.
void readOn(Opening& o, double seconds, size_t things = SIZE_MAX) {
  const double end = Clock::Ticks() + seconds;
  TemplateStore::Work work;
  if (o.files.empty()) {
    const std::string folder = "scenes/" + o.name;
    addFile(o, folder + ".json");
    for (const std::string& file : DataFiles::Below(folder)) addFile(o, Str(folder, '/', file));
  }
  while (o.objects.size() < o.descriptions.size()) {
    const auto [description, reader] = o.descriptions[o.objects.size()];
    o.objects.push_back(reader->Read(*description, false));
    if (--things == 0 || Clock::Ticks() > end) return;
  }
  std::vector<Object*> tops;
  for (const auto& object : o.objects) tops.push_back(object.get());
  for (const SceneFile& file : o.files) file.reader->Resolve(tops);
  o.isWhole = true;
}

bool begin(std::string_view name, bool inBackground) {
  if (!Scenes::Exists(name)) {
    Log::Error("There is no scene \"", name, "\"");
    return false;
  }
  Now().opening = std::make_unique<Opening>();
  Now().opening->name = name;
  Now().opening->inBackground = inBackground;
  return true;
}

int listen(Moment wanted, std::function<void(const std::string&)> listener) {
  return Now().listeners.Add([wanted, listener = std::move(listener)](Moment now, const std::string& scene) {
    if (now == wanted) listener(scene);
  });
}
}  // namespace

bool Scenes::Load(std::string_view name) { return begin(name, false); }
bool Scenes::LoadInBackground(std::string_view name) { return begin(name, true); }

float Scenes::Progress() {
  const Opening* o = Now().opening.get();
  if (!o) return 1;
  if (o->files.empty()) return 0;
  if (o->isWhole) return 1;
  return 0.1f + 0.8f * Ratio(static_cast<float>(o->objects.size()), static_cast<float>(o->descriptions.size()));
}
bool Scenes::IsLoading() { return Now().opening || Now().waitsForStarts; }
const std::string& Scenes::Current() { return Now().current; }
bool Scenes::Exists(std::string_view name) {
  return !name.empty() && name.find('/') == name.npos && DataFiles::Exists("scenes/" + std::string(name) + ".json");
}
const std::vector<std::string>& Scenes::List() {
  State& now = Now();
  if (now.listKnown) return now.list;
  now.listKnown = true;
  if (DataFiles::Exists("scenes/list.json"))
    if (std::unique_ptr<Data> list = DataFiles::Load("scenes/list.json"))
      for (const Data& name : list->items) now.list.push_back(name.text);
  return now.list;
}
void DataPlace::InspectScene(std::string_view name, const std::function<void(const Object&, const DataPlace&)>& look) {
  Opening opening;
  opening.name = name;
  readOn(opening, 1e9);
  for (size_t i = 0; i < opening.objects.size(); ++i)
    look(*opening.objects[i], {opening.descriptions[i].reader->File(), opening.descriptions[i].data});
}
void Scenes::Inspect(std::string_view name, const std::function<void(const Object&)>& look) {
  DataPlace::InspectScene(name, [&](const Object& top, const DataPlace&) { look(top); });
}
bool Scenes::Unloading() { return World::Get().IsUnloading(); }
int Scenes::OnOpening(std::function<void(const std::string&)> listener) {
  return listen(Moment::Opening, std::move(listener));
}
int Scenes::OnLoaded(std::function<void(const std::string&)> listener) {
  return listen(Moment::Loaded, std::move(listener));
}
void Scenes::Forget(int listener) { Now().listeners.Remove(listener); }

// --- the frame's part

static void readSlice(Opening& o) {
  const int slice = Now().slice;
  if (!o.inBackground || (Frame::WaitsForAll() && slice == 0))
    readOn(o, 1e9);
  else if (Frame::WaitsForAll())
    readOn(o, 1e9, static_cast<size_t>(slice));  // by the clock it would differ from run to run
  else
    readOn(o, kShareOfFrame);
}

bool SceneChanges::RunPending() {
  State& now = Now();
  if (!now.opening) return false;
  readSlice(*now.opening);
  if (!now.opening->isWhole) return false;
  std::unique_ptr<Opening> opening = std::move(now.opening);
  World::Get().Unload(false);
  now.current = opening->name;
  now.waitsForStarts = true;
  Clock::SceneChanged();
  now.listeners.Tell(Moment::Opening, now.current);
  World::Get().AttachMany(std::move(opening->objects));
  now.listeners.Tell(Moment::Loaded, now.current);
  return true;
}
void SceneChanges::SliceBy(int things) { Now().slice = things; }
void SceneChanges::Started() { Now().waitsForStarts = false; }
void SceneChanges::Reset() {
  World::Get().Unload(true);
  Now() = State{};
}

static const bool scenesAreChecked = DataFiles::AddReader("scenes/", [] {
  for (const std::string& file : DataFiles::Below("scenes")) {
    if (const size_t slash = file.find('/'); slash != file.npos) {
      if (!Scenes::Exists(file.substr(0, slash))) DataFiles::Mistake("scenes/" + file, 0, "belongs to no scene");
      continue;
    }
    if (file == "list.json" || !file.ends_with(".json")) continue;
    Opening opening;
    opening.name = file.substr(0, file.size() - 5);
    if (const std::vector<std::string> list = Scenes::List(); std::ranges::find(list, opening.name) == list.end())
      DataFiles::Mistake("scenes/" + file, 0, "isn't named in scenes/list.json");
    readOn(opening, 1e9);
  }
  for (const std::string& name : Scenes::List())
    if (!Scenes::Exists(name)) DataFiles::Mistake("scenes/list.json", 0, Str("there is no scene \"", name, "\""));
});
