#include "engine/input/input.h"

#include <algorithm>
#include <map>

#include "engine/app.h"
#include "engine/data/data_files.h"
#include "engine/data/record_file.h"
#include "engine/input/inject.h"
#include "engine/input/input_state.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"

namespace {

// data/input.json: which keys stand for what the player does.
struct AxisKeys {
  std::string Name;
  std::vector<std::string> Less, More;
  std::string Stick;  // of a pad: "leftx", "lefty", ...
};
struct ButtonKeys {
  std::string Name;
  std::vector<std::string> Keys;
};
struct KeyTable {
  std::vector<AxisKeys> Axes;
  std::vector<ButtonKeys> Buttons;
};
RECORD(AxisKeys) { FIELDS(Name, Less, More, Stick) }
RECORD(ButtonKeys) { FIELDS(Name, Keys) }
RECORD(KeyTable) { FIELDS(Axes, Buttons) }

constexpr uint64_t kNever = ~uint64_t{0};
constexpr float kStickRest = 0.2f;

struct AxisState {
  std::string name;
  std::vector<int> less, more;
  int stick = -1;
  float onScreen = 0;
};
struct ButtonState {
  std::string name;
  std::vector<int> keys;
  bool onScreen = false, held = false;
  uint64_t pressedAt = kNever, releasedAt = kNever;
};
std::vector<AxisState> axes;
std::vector<ButtonState> buttons;
bool keysTouch = false, keysTouched = false;  // a key of the game is down; or was until this frame

std::map<int, std::string> claimedKeys, claimedSticks;  // and by whom

bool isFor(const std::string& name, const std::map<int, std::string>& claims, int source) {
  const auto claim = claims.find(source);
  return claim == claims.end() || claim->second == name;
}

bool anyDown(const std::vector<int>& keys, const std::string& name) {
  return std::ranges::any_of(keys,
                             [&](int key) { return InputState::Get().IsDown(key) && isFor(name, claimedKeys, key); });
}

bool isPushed(int stick) { return std::abs(InputState::Get().Stick(stick)) > kStickRest; }

template <class State>
State& named(std::vector<State>& all, std::string_view name) {
  auto found = std::find_if(all.begin(), all.end(), [&](const State& s) { return s.name == name; });
  if (found != all.end()) return *found;
  all.push_back({std::string(name)});
  return all.back();
}

std::vector<int> keysNamed(const std::vector<std::string>& names) {
  std::vector<int> keys;
  for (const std::string& name : names) {
    keys.push_back(InputState::KeyNamed(name));
    if (keys.back() < 0) DataFiles::Mistake("input.json", 0, "there is no key \"" + name + "\"");
  }
  return keys;
}

void loadKeys() {
  axes.clear();
  buttons.clear();
  KeyTable table;
  if (!DataFiles::Exists("input.json") || !ReadRecord("input.json", table)) return;
  for (const AxisKeys& axis : table.Axes) {
    AxisState& state = named(axes, axis.Name);
    state.less = keysNamed(axis.Less);
    state.more = keysNamed(axis.More);
    state.stick = SDL_GameControllerGetAxisFromString(axis.Stick.c_str());
  }
  for (const ButtonKeys& button : table.Buttons) named(buttons, button.Name).keys = keysNamed(button.Keys);
}

void refresh(ButtonState& button) {
  bool held = button.onScreen || anyDown(button.keys, button.name);
  if (held == button.held) return;
  button.held = held;
  (held ? button.pressedAt : button.releasedAt) = Clock::Frame();
}

float fromKeys(const AxisState& axis) {
  float stick = InputState::Get().Stick(axis.stick);
  if (axis.stick == SDL_CONTROLLER_AXIS_LEFTY || axis.stick == SDL_CONTROLLER_AXIS_RIGHTY)
    stick = -stick;  // up is more
  if (isPushed(axis.stick) && isFor(axis.name, claimedSticks, axis.stick)) return stick;
  return static_cast<float>(anyDown(axis.more, axis.name)) - static_cast<float>(anyDown(axis.less, axis.name));
}

void readInput() {
  InputState& state = InputState::Get();
  state.BeginFrame();
  state.TakeEvents();
  std::erase_if(claimedKeys, [&](const auto& claim) { return !state.IsDown(claim.first); });
  std::erase_if(claimedSticks, [](const auto& claim) { return !isPushed(claim.first); });
  for (ButtonState& button : buttons) refresh(button);
  keysTouched = keysTouch;
  keysTouch =
      std::any_of(buttons.begin(), buttons.end(), [](const ButtonState& b) { return anyDown(b.keys, b.name); }) ||
      std::any_of(axes.begin(), axes.end(), [](const AxisState& a) {
        return anyDown(a.less, a.name) || anyDown(a.more, a.name) || isPushed(a.stick);
      });
}

}  // namespace

const std::vector<Input::Finger>& Input::Touches() { return InputState::Get().fingers; }
bool Input::IsTouching() { return !Touches().empty() || keysTouch || keysTouched; }
Vec2 Input::Pointer() { return InputState::Get().pointer; }
float Input::Wheel() { return InputState::Get().wheel; }

float Input::Axis(std::string_view name) {
  const AxisState& axis = named(axes, name);
  float keys = fromKeys(axis);
  return std::clamp(std::abs(keys) > std::abs(axis.onScreen) ? keys : axis.onScreen, -1.0f, 1.0f);
}
bool Input::IsHeld(std::string_view button) { return named(buttons, button).held; }
bool Input::WasPressed(std::string_view button) { return named(buttons, button).pressedAt == Clock::Frame(); }
bool Input::WasReleased(std::string_view button) { return named(buttons, button).releasedAt == Clock::Frame(); }

void Input::SetAxis(std::string_view name, float value) { named(axes, name).onScreen = value; }
void Input::SetHeld(std::string_view name, bool held) {
  ButtonState& button = named(buttons, name);
  button.onScreen = held;
  refresh(button);
}
void Input::ReleaseAll() {
  for (AxisState& axis : axes) axis.onScreen = 0;
  for (ButtonState& button : buttons) {
    button.onScreen = false;
    refresh(button);
  }
}

void Input::Claim(std::string_view name) {
  const auto claim = [&](const std::vector<int>& keys) {
    for (int key : keys)
      if (InputState::Get().IsDown(key)) claimedKeys.emplace(key, name);
  };
  for (const AxisState& axis : axes) {
    if (axis.name != name) continue;
    claim(axis.less);
    claim(axis.more);
    if (isPushed(axis.stick)) claimedSticks.emplace(axis.stick, name);
  }
  for (const ButtonState& button : buttons)
    if (button.name == name) claim(button.keys);
  for (ButtonState& button : buttons) {
    refresh(button);
    if (!button.held && button.pressedAt == Clock::Frame()) button.pressedAt = button.releasedAt = kNever;
  }
}

void Input::Unclaim(std::string_view name) {
  for (auto* claims : {&claimedKeys, &claimedSticks})
    std::erase_if(*claims, [&](const auto& claim) { return claim.second == name; });
}

bool Input::IsKeyHeld(std::string_view key) { return InputState::Get().IsDown(InputState::KeyNamed(key)); }
bool Input::WasKeyPressed(std::string_view key) { return InputState::Get().WentDown(InputState::KeyNamed(key)); }
bool Input::HasTouchScreen() { return SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetNumTouchDevices() > 0; }
void Input::ShowPointer(bool on) {
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_ShowCursor(on ? SDL_ENABLE : SDL_DISABLE);
}
bool Input::IsPointerShown() { return SDL_WasInit(SDL_INIT_VIDEO) && SDL_ShowCursor(SDL_QUERY) == SDL_ENABLE; }

void Inject::ReadKeyTable() { loadKeys(); }

static const bool keysAreChecked = DataFiles::AddReader("input.json", loadKeys);
static const bool inputPart = EnginePart::Add([] {
  EnginePart part("input", PartPlace::World);
  part.start = [](const StartOptions& options) {
    // A touch must not come a second time as a mouse, nor the other way round.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    if (!options.headless && SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
      Log::Warning("Pads can't be used here: ", SDL_GetError());
    loadKeys();
    return true;
  };
  part.input = readInput;
  part.stop = [] {
    InputState::Get() = {};
    axes.clear();
    buttons.clear();
    claimedKeys.clear();
    claimedSticks.clear();
    keysTouch = keysTouched = false;
  };
  return part;
}());
