#include "engine/device/device.h"

#include <SDL.h>
#include <SDL_image.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>
#include <numbers>
#include <utility>
#include <vector>

#include "engine/app.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/data/data_files.h"
#include "engine/drawing/camera.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"

namespace fs = std::filesystem;

namespace {
std::optional<std::string> startsAgainIn;  // a place; an empty one is that of this start

// Letters and digits of any language, blanks and a few signs: a name that can't lead out of its folder.
std::string asFileName(const std::string& name) {
  std::string safe;
  for (char c : name) safe += static_cast<unsigned char>(c) < ' ' || Texts::Contains("/\\:*?\"<>|", {&c, 1}) ? '_' : c;
  while (safe.starts_with('.')) safe.erase(0, 1);
  return safe.empty() ? "picture" : safe;
}

// Desktops call it by a name in their own language, which stands in a file.
fs::path picturesFolder() {
  constexpr std::string_view kBegin = "XDG_PICTURES_DIR=\"", kHome = "$HOME/";
  const char* chosen = SDL_getenv("XDG_PICTURES_DIR");
  const char* home = SDL_getenv("HOME");
  if (chosen && *chosen) return chosen;
  if (!home || !*home) return Storage::Folder();
  std::ifstream names(fs::path(home) / ".config/user-dirs.dirs");
  for (std::string line; std::getline(names, line);) {
    if (!line.starts_with(kBegin)) continue;
    const std::string folder = line.substr(kBegin.size(), line.rfind('"') - kBegin.size());
    return folder.starts_with(kHome) ? fs::path(home) / folder.substr(kHome.size()) : fs::path(folder);
  }
  return fs::path(home) / "Pictures";
}

bool isWebAddress(const std::string& address) {
  std::string start = Texts::Lower(address.substr(0, 8));
  bool clean = std::ranges::all_of(address, [](char c) { return static_cast<unsigned char>(c) > ' ' && c != 127; });
  return clean && address.size() < 4000 && (start.starts_with("http://") || start == "https://") && address.size() > 8;
}

std::string systemFile(const char* path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// This program once more in the place of this one, with the same arguments and perhaps another scene.
void startAgain(const std::string& scene) {
  std::vector<std::string> arguments = Texts::Split(systemFile("/proc/self/cmdline"), '\0');
  arguments.pop_back();  // the piece behind the last end mark
  if (!scene.empty()) arguments.insert(arguments.end(), {"--scene", scene});
  std::vector<char*> list;
  for (std::string& argument : arguments) list.push_back(argument.data());
  list.push_back(nullptr);
  execv("/proc/self/exe", list.data());
  Log::Error("The game can't start itself again here. Please start it by hand.");
}

void pulsePhone(float strength, unsigned milliseconds) {
  static SDL_Haptic* motor = [] {
    SDL_Haptic* first = SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0 && SDL_NumHaptics() > 0 ? SDL_HapticOpen(0) : nullptr;
    return first && SDL_HapticRumbleInit(first) == 0 ? first : nullptr;
  }();
  if (motor) SDL_HapticRumblePlay(motor, strength, milliseconds);
}

// Without a window the clipboard is the game's own.
std::string ownClipboard;
}  // namespace

namespace Device {
std::string Id() { return Storage::OwnSecret("device", 32); }
std::string TypeName() { return SDL_GetPlatform(); }

Platform Kind() {
  std::string_view name = SDL_GetPlatform();
  if (name == "Android") return Platform::Android;
  return name == "Linux" || name == "Windows" || name == "Mac OS X" ? Platform::Desktop : Platform::Other;
}

std::string Language() {
  std::unique_ptr<SDL_Locale, void (*)(void*)> languages(SDL_GetPreferredLocales(), SDL_free);
  return languages && languages.get()->language ? languages.get()->language : "";
}
bool IsThai() { return Language() == "th"; }

float Battery() {
  static float level = -1;
  static Uint64 nextLook = 0;  // asking takes longer than a frame should
  if (SDL_GetTicks64() >= nextLook) {
    nextLook = SDL_GetTicks64() + 10000;
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    level = percent < 0 ? -1.0f : static_cast<float>(percent) / 100;
  }
  return level;
}

int MemoryMegabytes() { return SDL_GetSystemRAM(); }

long UsedMemory() {
  std::vector<std::string> pages = Texts::Split(systemFile("/proc/self/statm"), ' ');
  return pages.size() < 2 ? 0 : static_cast<long>(Numbers::Int64Or0(pages[1]) * sysconf(_SC_PAGESIZE));
}

HeapSize Heap() {
  const struct mallinfo2 heap = mallinfo2();
  return {static_cast<int64_t>(heap.uordblks + heap.hblkhd), static_cast<int64_t>(heap.arena + heap.hblkhd)};
}

std::string Clipboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return ownClipboard;
  std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}
void SetClipboard(const std::string& text) {
  ownClipboard = text;
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

bool OpenWebPage(const std::string& address) {
  if (!isWebAddress(address)) {
    Log::Warning("Only web pages are opened, and this address is none.");
    return false;
  }
  return !App::Options().headless && SDL_OpenURL(address.c_str()) == 0;
}

void Pulse(Haptic strength) {
  float force = strength == Haptic::Light ? 0.3f : strength == Haptic::Medium ? 0.6f : 1.0f;
  unsigned milliseconds = strength == Haptic::Light ? 20 : strength == Haptic::Medium ? 40 : 70;
  auto motor = static_cast<Uint16>(force * 65535);
  SDL_GameController* pad = SDL_WasInit(SDL_INIT_GAMECONTROLLER) ? SDL_GameControllerFromPlayerIndex(0) : nullptr;
  if (pad) SDL_GameControllerRumble(pad, motor, motor, milliseconds);
  if (Kind() == Platform::Android) pulsePhone(force, milliseconds);
}

void SetPointer(const Picture& picture, Vec2 tip) {
  constexpr int kSize = 48;
  static SDL_Cursor* own = nullptr;
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  SDL_FreeCursor(std::exchange(own, nullptr));  // which brings back the system's
  SDL_RWops* file =
      picture ? SDL_RWFromFile(DataFiles::Path(Str("pictures/", picture.Path(), ".svg")).c_str(), "rb") : nullptr;
  if (!file) return;
  SDL_Surface* drawn = IMG_LoadSizedSVG_RW(file, kSize, kSize);
  SDL_RWclose(file);
  if (drawn) own = SDL_CreateColorCursor(drawn, Numbers::ToInt(tip.x * kSize), Numbers::ToInt(tip.y * kSize));
  SDL_FreeSurface(drawn);
  if (own) SDL_SetCursor(own);
}

void GiveBackMemory() {
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

void KeepScreenOn(bool on) {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

std::optional<float> Tilt() {
  static SDL_Sensor* const gyroscope = []() -> SDL_Sensor* {
    if (SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return nullptr;
    for (int i = 0; i < SDL_NumSensors(); i++)
      if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_GYRO) return SDL_SensorOpen(i);
    return nullptr;
  }();
  float turning[3];  // radians a second, around the axes of a device that is held upright
  if (!gyroscope || SDL_SensorGetData(gyroscope, turning, 3) != 0) return {};
  const SDL_DisplayOrientation held = SDL_GetDisplayOrientation(0);
  const float forward = held == SDL_ORIENTATION_LANDSCAPE           ? -turning[1]
                        : held == SDL_ORIENTATION_LANDSCAPE_FLIPPED ? turning[1]
                                                                    : turning[0];
  return forward * 180 / std::numbers::pi_v<float> * Clock::RealFrameTime();
}

bool MayWritePictures() {
  std::error_code refused;
  fs::create_directories(picturesFolder(), refused);
  return access(picturesFolder().c_str(), W_OK) == 0;
}

bool SaveToGallery(const Picture& picture, const std::string& album, const std::string& name) {
  fs::path folder = picturesFolder() / asFileName(album), file = folder / (asFileName(name) + ".png");
  std::error_code problem;
  fs::create_directories(folder, problem);
  for (int i = 2; fs::exists(file, problem); i++) file = folder / Str(asFileName(name), " ", i, ".png");
  return picture && Screen::SavePng(picture, file.string());
}

void Restart(const std::string& scene) {
  startsAgainIn = scene;
  App::Quit();
}
}  // namespace Device

// Stopped last, when all saves are written.
static const bool devicePart = EnginePart::Add([] {
  EnginePart part("device", PartPlace::Outside);
  part.stop = [] {
    if (const auto scene = std::exchange(startsAgainIn, {})) startAgain(*scene);
  };
  return part;
}());
