#include "engine/app.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/data/scene_changes.h"
#include "engine/data/scenes.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/window.h"
#include "engine/input/walk.h"
#include "engine/objects/find.h"
#include "engine/sound/sound.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"
#include "engine/time/scheduler.h"

namespace {
constexpr int kThingsAFrame = 3;  // of a place that is read in slices

StartOptions options;
bool quits = false;
int exitCode = 0;

struct OptionRow {
  const char *name, *value, *meaning;
  void (*set)(StartOptions&, const std::string&);
};
long wholeOr(const std::string& text, long otherwise) {
  std::optional<int64_t> number = Numbers::ParseInt64(text);
  return number && *number >= 0 ? static_cast<long>(*number) : otherwise;
}
void setSize(StartOptions& o, const std::string& text) {
  size_t x = text.find('x');
  o.width = static_cast<int>(wholeOr(text.substr(0, x), 0));
  o.height = x == text.npos ? 0 : static_cast<int>(wholeOr(text.substr(x + 1), 0));
  if (o.width < 100 || o.height < 100 || o.width > 8000 || o.height > 8000)
    o.mistake = "--size takes WIDTHxHEIGHT, as 1280x720";
}
// The present hour where the text tells none.
std::optional<Clock::Date> dateOf(const std::string& text) {
  Clock::Date d = Clock::Today();
  int read = std::sscanf(text.c_str(), "%d-%d-%d %d:%d", &d.year, &d.month, &d.day, &d.hour, &d.minute);
  if (read == 5) d.second = 0;
  bool isDate = read >= 3 && d.month >= 1 && d.month <= 12 && d.day >= 1 && d.day <= 31;
  return isDate ? std::optional(d) : std::nullopt;
}
const OptionRow rows[] = {
    {"--scene", "NAME", "begin in this place", [](StartOptions& o, const std::string& v) { o.scene = v; }},
    {"--seed", "N", "chance falls the same way each time",
     [](StartOptions& o, const std::string& v) {
       o.seed = static_cast<unsigned long long>(wholeOr(v, 0));
       if (!o.seed) o.mistake = "--seed takes a whole number above 0";
     }},
    {"--language", "TH|EN", "the language of this run",
     [](StartOptions& o, const std::string& v) {
       o.language = v;
       if (v != "TH" && v != "EN") o.mistake = "--language takes TH or EN";
     }},
    {"--size", "1280x720", "size of the picture in pixels", setSize},
    {"--save", "FOLDER", "where the saves lie", [](StartOptions& o, const std::string& v) { o.saveFolder = v; }},
    {"--date", "2026-04-13", "the device's date, as far as the game knows",
     [](StartOptions& o, const std::string& v) {
       o.date = v;
       if (!dateOf(v)) o.mistake = "--date takes a date as 2026-04-13 or \"2026-04-13 18:30\"";
     }},
    {"--frames", "N", "no window: run N frames as fast as they go, then end",
     [](StartOptions& o, const std::string& v) {
       o.frames = wholeOr(v, 0);
       o.headless = true;
       if (!o.frames) o.mistake = "--frames takes a whole number above 0";
     }},
    {"--picture", "FILE.png", "save the last picture", [](StartOptions& o, const std::string& v) { o.picture = v; }},
    {"--replay", "FILE", "no window: play a written walk through the game (tests/walks tells how)",
     [](StartOptions& o, const std::string& v) {
       o.replay = v;
       const std::vector<std::string> beginning = Walk::Beginning(v);
       if (o.scene.empty() && !beginning.empty()) o.scene = beginning[0];
       if (o.language.empty() && beginning.size() > 1) o.language = beginning[1];
       o.headless = true;
     }},
    {"--watch", "", "with --replay: in a window, at the usual speed",
     [](StartOptions& o, const std::string&) { o.watches = true; }},
    {"--listen", "", "no window: hear the sound all the same, and fail if it clips",
     [](StartOptions& o, const std::string&) { o.listens = true; }},
    {"--record", "FILE.wav", "the same, and keep what is heard",
     [](StartOptions& o, const std::string& v) {
       o.recording = v;
       o.listens = true;
     }},
    {"--slices", "", "with --replay: the game goes on while a place is read, as it does in a window",
     [](StartOptions& o, const std::string&) { o.slices = true; }},
    {"--check", "", "read all data, tell every mistake, and end",
     [](StartOptions& o, const std::string&) { o.check = o.headless = true; }},
    {"--help", "", "this list", [](StartOptions& o, const std::string&) { o.help = true; }},
};

// A window that can't be opened is no reason to stop looking at the game.
void tellHowWithoutWindow() {
  Log::Error(
      "The game can't open its window here: there is no display. Without one it runs like this:\n"
      "  ./play --frames 600 --picture last.png     ten seconds of play, and their last picture\n"
      "  ./play --replay tests/walks/first_day.walk a written walk through the game");
}

// As fast as it goes. Only pictures that somebody wants are drawn.
void runWithoutWindow() {
  for (long frame = 1; !quits && (options.frames == 0 || frame <= options.frames); ++frame) {
    bool last = frame == options.frames;
    Frame::Run(options.draws && ((last && !options.picture.empty()) || Walk::WantsPicture()));
    if (Walk::HasEnded()) break;
  }
}

// Game frames come 60 a second; when the device is late it catches up on a few between two pictures, then time is
// simply lost.
void runInWindow() {
  constexpr int kMostUndrawn = 4;
  double due = Clock::Ticks(), lastPicture = 0;
  int undrawn = 0;
  while (!quits && !(options.watches && Walk::HasEnded())) {
    double now = Clock::Ticks(), step = static_cast<double>(Clock::kFrame);
    due = std::max(due, now - (kMostUndrawn + 1) * step);
    int most = Clock::PicturesPerSecond();
    if (now < due) {
      std::this_thread::sleep_for(std::chrono::duration<double>(std::min(due - now, 0.002)));
      continue;
    }
    bool mayDraw = now - due < 2 * step || undrawn == kMostUndrawn;
    bool draws = mayDraw && (most == 0 || now - lastPicture > 0.9 / most);
    undrawn = draws ? 0 : std::min(undrawn + 1, kMostUndrawn);
    if (draws) lastPicture = now;
    Frame::Run(draws);
    due += step;
  }
}

bool runs = false;
void tellQuitting() {
  for (const Ref<Component>& c : Find::Everything())
    if (c) c->appQuitting();
}

// Where the display goes away, the window's library ends the program by itself: what was done is kept all the same.
// Such an end takes down what belongs to the thread first, so everything that saving needs is still there.
struct SavesAtExit {
  ~SavesAtExit() {
    if (!runs) return;
    tellQuitting();
    SaveStore::WriteAll();
    std::fflush(nullptr);
    std::_Exit(EXIT_FAILURE);  // in the middle of a picture nothing can be taken down
  }
};
}  // namespace

StartOptions StartOptions::Parse(int count, char** arguments) {
  StartOptions o;
  for (int i = 1; i < count; ++i) {
    std::string name = arguments[i];
    const OptionRow* row = std::ranges::find(rows, name, &OptionRow::name);
    if (row == std::end(rows)) {
      o.mistake = "there is no option " + name;
      return o;
    }
    if (*row->value && i + 1 == count) {
      o.mistake = name + " takes " + row->value;
      return o;
    }
    row->set(o, *row->value ? arguments[++i] : "");
    if (!o.mistake.empty()) return o;
  }
  o.waits = o.headless;
  if (o.watches) o.headless = false;
  return o;
}

std::string StartOptions::HelpText() {
  std::string text = "Usage: ./play [options]\n\n";
  for (const OptionRow& row : rows) {
    std::string left = Str("  ", row.name, " ", row.value);
    text += left + std::string(left.size() < 24 ? 24 - left.size() : 1, ' ') + row.meaning + "\n";
  }
  return text;
}

bool App::Start(const StartOptions& chosen) {
  options = chosen;
  quits = false;
  exitCode = 0;
  bool hasDisplay = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
  if (!options.headless && !hasDisplay) {
    tellHowWithoutWindow();
    return false;
  }
  // Who closes the terminal closes the game, as by its window, unless it was started to live on (nohup).
  if (!options.headless && std::signal(SIGHUP, SIG_IGN) != SIG_IGN)
    std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
  Chance::Seed(options.seed ? options.seed : static_cast<uint64_t>(Clock::Ticks() * 1e6));
  if (!options.saveFolder.empty()) Storage::SetFolder(options.saveFolder);
  if (auto date = dateOf(options.date)) Clock::SetToday(*date);
  if (!options.replay.empty() && !Walk::Begin(options.replay)) return false;
  if (options.slices) SceneChanges::SliceBy(kThingsAFrame);
  if (Frame::Start(options)) {
    runs = true;
    return true;
  }
  if (!options.headless) tellHowWithoutWindow();
  return false;
}

int App::Run(const std::string& firstScene) {
  if (!Scenes::Load(firstScene)) return 1;
  [[maybe_unused]] static thread_local const SavesAtExit saves;
  if (options.headless)
    runWithoutWindow();
  else
    runInWindow();
  if (!options.picture.empty() && !Screen::SaveScreen(options.picture)) {
    Log::Error("The picture ", options.picture, " could not be saved");
    exitCode = 1;
  }
  if (!options.replay.empty() && !Walk::HasSucceeded()) exitCode = 1;
  return exitCode;
}

void App::Quit(int code) {
  quits = true;
  exitCode = code;
}
const StartOptions& App::Options() { return options; }

// All is saved and stands still when the last step begins, and nobody sees or hears the game any more.
static void finish(Routine (*lastStep)()) {
  constexpr double kLongest = 4;
  SaveStore::WriteAll();
  runs = false;
  Scheduler::Get().StopAll();
  const Running last = RunLasting(lastStep());
  if (!last.IsRunning()) return;
  if (SDL_Window* window = Window::Handle()) SDL_HideWindow(window);
  Audio::SetVolume(0);
  for (const double end = Clock::Ticks() + kLongest; last.IsRunning() && Clock::Ticks() < end; Frame::RunRoutines())
    std::this_thread::sleep_for(std::chrono::duration<float>(Clock::kFrame));
}

void App::Stop(Routine (*lastStep)()) {
  tellQuitting();
  if (lastStep) finish(lastStep);
  Frame::Stop();
  runs = false;
}
