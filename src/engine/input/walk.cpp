#include "engine/input/walk.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <limits>
#include <map>
#include <vector>

#include "engine/app.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/input/inject.h"
#include "engine/input/input.h"
#include "engine/input/walk_hands.h"
#include "engine/objects/find.h"
#include "engine/sound/sound.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"
#include "engine/time/routine.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/touch_test.h"

namespace {
struct WalkStep {
  int line = 0;
  std::string verb;
  std::vector<std::string> words;
  const std::string& word(size_t i) const {
    static const std::string none;
    return i < words.size() ? words[i] : none;
  }
  float number(size_t i, float otherwise) const { return Numbers::ParseFloat(word(i)).value_or(otherwise); }
};

// The walk that is being played.
struct State {
  std::string file;
  std::vector<WalkStep> steps;
  size_t next = 0;
  double since = 0, patience = 20;
  bool begun = false, failed = false;
  std::string why;        // what the present step still waits for
  double releaseAt = -1;  // what the step holds down goes up then
  std::function<void()> release;
  Walk::TaughtStep taught;
  std::string picture;  // to be saved when the next frame has been drawn
  uint64_t pictureFrom = 0;
};
State walk;
std::string restartFrom;  // FILE:LINE, once the walk has asked for a new start

std::vector<std::string> Words(const std::string& line) {
  std::vector<std::string> words;
  for (size_t i = 0; i < line.size();) {
    if (std::isspace(static_cast<unsigned char>(line[i]))) {
      ++i;
    } else if (line[i] == '#') {
      break;
    } else if (line[i] == '"') {
      size_t end = line.find('"', i + 1);
      words.push_back(line.substr(i + 1, end == line.npos ? end : end - i - 1));
      i = end == line.npos ? line.size() : end + 1;
    } else {
      size_t end = line.find_first_of(" \t\r", i);
      words.push_back(line.substr(i, end == line.npos ? end : end - i));
      i = end == line.npos ? line.size() : end;
    }
  }
  return words;
}

void takePicture(const std::string& file) {
  walk.picture = file;
  walk.pictureFrom = Clock::Frame() + 1;
}

void Hold(double seconds, std::function<void()> release) {
  walk.releaseAt = Clock::RealNow() + seconds;
  walk.release = std::move(release);
}

// Scales from the 1280 x 720 that walks are written for.
Vec2 onScreen(Vec2 point) {
  Vec2 size = Screen::Size();
  float scale = size.y / 720;
  return {size.x / 2 + (point.x - 640) * scale, size.y - point.y * scale};
}

// A control of the interface, or a thing of the world that can be tapped.
bool findTouchable(const WalkStep& step, int which, Vec2& middle) {
  const std::string& name = step.word(0);
  std::vector<TouchTest::Target> targets = TouchTest::Find(name, static_cast<size_t>(which - 1));
  if (static_cast<int>(targets.size()) >= which) {
    const TouchTest::Target& target = targets[static_cast<size_t>(which - 1)];
    walk.why = target.obstacle;
    middle = target.middle;
    return target.obstacle.empty();
  }
  Ref<Camera> camera = Camera::Main();
  for (const Ref<PickArea>& area : Find::All<PickArea>()) {
    if (area->object().Name() != name && area->object().Root()->Name() != name) continue;
    if (--which > 0 || !camera) continue;
    middle = camera->ToScreen(Vec3(area->Bounds().Center(), area->object().Depth()));
    Vec2 size = Screen::Size();
    if (middle.x < 0 || middle.y < 0 || middle.x > size.x || middle.y > size.y) {
      walk.why = "it lies outside the view";
      return false;
    }
    if (Ref<Object> cover = TouchTest::At(middle)) {
      walk.why = "covered by " + cover->Name();
      return false;
    }
    return true;
  }
  walk.why = "there is nothing of this name or text";
  return false;
}

void fail(const WalkStep& step);

bool pressOtherwise(const WalkStep& step, Vec2 at, double seconds) {
  const auto done = [&step](const std::string& trouble) {
    walk.releaseAt = 0;
    walk.why = trouble;
    if (!trouble.empty()) fail(step);
  };
  if (!WalkHands::Press(HitTest::Taker(TouchTest::At(at), Wants::Press, at), at, seconds, done)) return false;
  Hold(std::numeric_limits<double>::infinity(), [] {});
  return true;
}

bool Touch(const WalkStep& step, double seconds) {
  Vec2 at;
  if (!findTouchable(step, step.verb == "touch" ? static_cast<int>(step.number(1, 1)) : 1, at)) return false;
  if (pressOtherwise(step, at, seconds)) return true;
  Inject::Press(at);
  Hold(seconds, [] { Inject::Release(); });
  return true;
}

// A finger that moves as fingers do: some way in each frame.
Routine draw(Vec2 from, Vec2 to) {
  constexpr int kFrames = 10;
  Inject::Press(from);
  for (int i = 1; i <= kFrames; ++i) {
    co_await NextFrame();
    Inject::Move(Lerp(from, to, static_cast<float>(i) / kFrames));
  }
}

bool isThere(const std::string& name) {
  if (TouchTest::IsTextSeen(name)) return true;
  return bool(Find::Named(name));
}

bool Wait(const WalkStep& step) {
  if (step.word(0) == "for") {
    walk.why = "it is not there";
    return isThere(step.word(1));
  }
  if (step.word(0) == "gone") {
    walk.why = "it is still there";
    return !isThere(step.word(1));
  }
  walk.why = "the time is not over";
  return Clock::RealNow() - walk.since >= static_cast<double>(step.number(0, 0));
}

// Each answers whether it is done; if not, it is asked again in the next frame.
const std::map<std::string, bool (*)(const WalkStep&)>& Verbs() {
  static const std::map<std::string, bool (*)(const WalkStep&)> verbs = {
      {"touch", [](const WalkStep& s) { return Touch(s, 0.08); }},
      {"by",
       [](const WalkStep& s) {
         walk.why = "it takes touch, mouse, keys or pad";
         return WalkHands::Choose(s.word(0));
       }},
      {"press", [](const WalkStep& s) { return Touch(s, static_cast<double>(s.number(1, 1))); }},
      {"drag",
       [](const WalkStep& s) {
         Vec2 at;
         if (!findTouchable(s, 1, at)) return false;
         RunLasting(draw(at, at + Vec2{s.number(1, 0), s.number(2, 0)} * (Screen::Size().y / 720)));
         Hold(std::max(0.3, static_cast<double>(s.number(3, 0))), [] { Inject::Release(); });
         return true;
       }},
      {"point",
       [](const WalkStep& s) {
         Inject::Press(onScreen({s.number(0, 640), s.number(1, 360)}));
         Hold(0.08, [] { Inject::Release(); });
         return true;
       }},
      {"hold",
       [](const WalkStep& s) {
         std::string key = s.word(0);
         Inject::HoldKey(key);
         Hold(static_cast<double>(s.number(1, 0.1f)), [key] { Inject::ReleaseKey(key); });
         return true;
       }},
      {"down",
       [](const WalkStep& s) {
         Inject::HoldKey(s.word(0));
         return true;
       }},
      {"up",
       [](const WalkStep& s) {
         Inject::ReleaseKey(s.word(0));
         return true;
       }},
      {"type",
       [](const WalkStep& s) {
         Inject::Type(s.word(0));
         return true;
       }},
      {"clipboard",
       [](const WalkStep& s) {
         std::string text = Device::Clipboard();
         text.resize(text.size() - std::min(text.size(), static_cast<size_t>(s.number(1, 0))));
         Device::SetClipboard(s.word(0) == "cut" ? text : s.word(0));
         return true;
       }},
      {"damage",
       [](const WalkStep& s) {
         std::error_code notYet;
         std::filesystem::resize_file(Storage::Folder() + s.word(0), 100, notYet);
         return !notYet;
       }},
      {"wait", Wait},
      {"heard",
       [](const WalkStep& s) {
         walk.why = "it has not sounded";
         return std::ranges::any_of(s.words, [](const std::string& sound) { return Audio::PlayedCount(sound) > 0; });
       }},
      {"within",
       [](const WalkStep& s) {
         walk.patience = static_cast<double>(s.number(0, 20));
         return true;
       }},
      {"picture",
       [](const WalkStep& s) {
         takePicture(s.word(0));
         return true;
       }},
      {"restart",
       [](const WalkStep& s) {
         restartFrom = Str(walk.file, ":", s.line);
         if (s.word(0) != "killed") return App::Quit(), true;
         constexpr double kForTheDisk = 0.4;
         if (Clock::RealNow() - walk.since < kForTheDisk) return false;
         Walk::GoOnAfterRestart();
         return true;
       }},
      {"begin", [](const WalkStep&) { return true; }},
      {"send",
       [](const WalkStep& s) {
         Ref<Object> object = Find::Named(s.word(0));
         walk.why = object ? "nobody there has this method" : "there is no such object";
         const std::string& word = s.word(2);
         const std::optional<int32_t> whole = Numbers::ParseInt(word);
         const std::optional<float> number = Numbers::ParseFloat(word);
         const Argument value = word.empty() ? Argument()
                                : whole      ? Argument(*whole)
                                : number     ? Argument(*number)
                                             : Argument(word);
         return object && object->Send(s.word(1), value);
       }},
  };
  return verbs;
}

auto& taughtVerbs() {
  static std::map<std::string, Walk::StepMaker> verbs;
  return verbs;
}

void fail(const WalkStep& step) {
  std::string text = step.verb;
  for (const std::string& word : step.words) text += " " + word;
  const bool isSeen = Screen::Size().x > 0;
  Log::Error(walk.file, ":", step.line, ": \"", text, "\" could not be done: ", walk.why,
             isSeen ? "; failed.png shows it" : "");
  walk.failed = true;
  walk.taught = nullptr;
  walk.next = walk.steps.size();
  if (isSeen) takePicture("failed.png");
}

bool takeTaught(const WalkStep& step) {
  if (!walk.taught) walk.taught = taughtVerbs().at(step.verb)(step.words);
  const Walk::Progress progress = walk.taught();
  walk.why = progress.why;
  if (progress.state == Walk::Progress::Failed) fail(step);
  if (progress.state == Walk::Progress::Done) walk.taught = nullptr;
  return progress.state == Walk::Progress::Done;
}

void takeSteps() {
  if (walk.steps.empty() || !walk.picture.empty()) return;
  if (walk.release) {
    if (Clock::RealNow() < walk.releaseAt) return;
    std::exchange(walk.release, nullptr)();
    walk.since = Clock::RealNow();
    return;
  }
  while (walk.next < walk.steps.size()) {
    const WalkStep& step = walk.steps[walk.next];
    if (!std::exchange(walk.begun, true)) walk.since = Clock::RealNow();
    if (!(Verbs().contains(step.verb) ? Verbs().at(step.verb)(step) : takeTaught(step))) {
      double waited = Clock::RealNow() - walk.since;
      bool onlyTime = step.verb == "wait" && Numbers::ParseFloat(step.word(0));
      if (waited > walk.patience && !onlyTime && !walk.failed) fail(step);
      return;
    }
    ++walk.next;
    walk.begun = false;
    if (walk.release || !walk.picture.empty()) return;
  }
}

void savePicture() {
  if (walk.picture.empty() || Clock::Frame() < walk.pictureFrom) return;
  std::string file = std::exchange(walk.picture, "");
  if (!Screen::SaveScreen(file)) Log::Warning("The picture ", file, " could not be saved");
}

const bool walkPart = [] {
  EnginePart part("walk", PartPlace::Outside);
  part.input = takeSteps;
  part.frameEnd = savePicture;
  part.stop = [] { walk = State{}; };
  return EnginePart::Add(part);
}();
}  // namespace

bool Walk::Teach(const std::string& verb, StepMaker begin) {
  return taughtVerbs().emplace(verb, std::move(begin)).second;
}

void Walk::GoOnAfterRestart() {
  if (restartFrom.empty()) return;
  std::vector<std::string> words;
  std::ifstream in("/proc/self/cmdline");
  for (std::string word; std::getline(in, word, '\0');)
    words.push_back(!words.empty() && words.back() == "--replay" ? restartFrom : word);
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  std::fflush(nullptr);
  execv("/proc/self/exe", arguments.data());
  Log::Error("The game could not be started again");
}

std::vector<std::string> Walk::Beginning(const std::string& fileAndLine) {
  std::ifstream in(fileAndLine.substr(0, fileAndLine.rfind(".walk:")) +
                   (fileAndLine.ends_with(".walk") ? "" : ".walk"));
  for (std::string line; std::getline(in, line);)
    if (std::vector<std::string> words = Words(line); !words.empty())
      return words[0] == "begin" ? std::vector(words.begin() + 1, words.end()) : std::vector<std::string>();
  return {};
}

bool Walk::Begin(const std::string& fileAndLine) {
  std::string file = fileAndLine;
  int after = 0;
  if (size_t colon = file.rfind(':'); colon != file.npos)
    if (std::optional<int32_t> line = Numbers::ParseInt(file.substr(colon + 1))) {
      after = *line;
      file.resize(colon);
    }
  std::ifstream in(file);
  if (!in) {
    Log::Error("The walk ", file, " can't be opened");
    return false;
  }
  walk = State{};
  walk.file = file;
  std::string line;
  for (int number = 1; std::getline(in, line); ++number) {
    std::vector<std::string> words = Words(line);
    if (words.empty() || number <= after) continue;
    WalkStep step{number, words[0], {words.begin() + 1, words.end()}};
    if (!Verbs().contains(step.verb) && !taughtVerbs().contains(step.verb)) {
      Log::Error(file, ":", number, ": there is no step \"", step.verb, "\"");
      return false;
    }
    walk.steps.push_back(std::move(step));
  }
  return true;
}
bool Walk::HasEnded() {
  return !walk.file.empty() && walk.next >= walk.steps.size() && walk.picture.empty() && !walk.release;
}
bool Walk::HasSucceeded() { return HasEnded() && !walk.failed; }
bool Walk::WantsPicture() { return !walk.picture.empty(); }
