#include "engine/input/input.h"

#include <algorithm>
#include <map>

#include "engine/app.h"
#include "engine/data/data_files.h"
#include "engine/data/record_file.h"
#include "engine/input/inject.h"
#include "engine/input/input_state.h"
#include "engine/input/played_with.h"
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
  std::map<std::string, float> ForWindows;        // what acts in windows, and how long its keys rest before
  std::map<std::string, std::string> Signs;       // of keys that aren't called as players know them
  std::map<std::string, std::string> ShapeSigns;  // of pads whose buttons bear shapes
};
RECORD(AxisKeys) { FIELDS(Name, Less, More, Stick) }
RECORD(ButtonKeys) { FIELDS(Name, Keys) }
RECORD(KeyTable) { FIELDS(Axes, Buttons, ForWindows, Signs, ShapeSigns) }
KeyTable table;

constexpr uint64_t kNever = ~uint64_t{0};
constexpr float kStickRest = 0.3f;  // a worn one doesn't come back to its middle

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
bool isAnyKeyDown = false, wasAnyKeyDown = false;  // of those that the game listens to; was: in the frame before

// A pad's sticks count as keys below 0.
int keyOf(int stick) { return -1 - stick; }
bool isDown(int key) {
  const InputState& state = InputState::Get();
  return key < 0 ? std::abs(state.Stick(keyOf(key))) > kStickRest : state.IsDown(key);
}

std::vector<int> keysOf(const AxisState& axis) {
  std::vector<int> keys = axis.less;
  keys.insert(keys.end(), axis.more.begin(), axis.more.end());
  if (axis.stick >= 0) keys.push_back(keyOf(axis.stick));
  return keys;
}

std::map<int, std::string> claimed;  // keys, and by whom

// When a window comes, whoever is still walking, jumping or fighting means nothing in it. So a key that was busy just
// before acts there only after it has been left alone for as long as data/input.json tells.
constexpr double kLong = 1000;  // seconds
struct Use {
  double last = -kLong;  // held, before this frame: what is pressed in the frame that finds a window is meant for it
  double rest = kLong;   // the longest since then
  bool isDown = false;
};
std::map<int, Use> uses;  // by key

Input::Means meansOf(int key) {
  if (key == SDL_SCANCODE_AC_BACK) return Input::Means::Finger;  // a phone's
  return key < 0 || InputState::IsOnPad(key) ? Input::Means::Pad : Input::Means::Keys;
}

void noteUses() {
  const bool steers = std::ranges::any_of(axes, [](const AxisState& axis) { return axis.onScreen != 0; });
  for (const Input::Finger& finger : Input::Touches()) PlayedWith::NoteFinger(finger, steers);
  const double now = Clock::RealNow();
  for (auto& [key, use] : uses) {
    if (use.isDown) use.last = now;
    use.isDown = isDown(key);
    if (use.isDown)
      PlayedWith::NoteKey(meansOf(key));
    else
      use.rest = std::max(use.rest, now - use.last);
  }
}

template <class State>
bool isDownFor(const State& state, int key) {
  if (!isDown(key)) return false;
  const auto rest = table.ForWindows.find(state.name);
  if (rest != table.ForWindows.end() && uses[key].rest < rest->second) return false;
  const auto claim = claimed.find(key);
  return claim == claimed.end() || claim->second == state.name;
}

template <class State>
bool isAnyDown(const State& state, const std::vector<int>& keys) {
  return std::ranges::any_of(keys, [&](int key) { return isDownFor(state, key); });
}

template <class State>
State& named(std::vector<State>& all, std::string_view name) {
  auto found = std::ranges::find_if(all, [&](const State& s) { return s.name == name; });
  if (found != all.end()) return *found;
  all.push_back({std::string(name)});
  return all.back();
}

std::vector<int> keysNamed(const std::vector<std::string>& names) {
  std::vector<int> keys;
  for (const std::string& name : names) {
    const int key = InputState::KeyNamed(name);
    if (key >= 0)
      keys.push_back(key);
    else
      DataFiles::Mistake("input.json", 0, "there is no key \"" + name + "\"");
  }
  return keys;
}

bool bearsShapes() {
  SDL_GameController* pad = SDL_GameControllerFromInstanceID(InputState::Get().pad);
  const SDL_GameControllerType type = pad ? SDL_GameControllerGetType(pad) : SDL_CONTROLLER_TYPE_UNKNOWN;
  return type == SDL_CONTROLLER_TYPE_PS3 || type == SDL_CONTROLLER_TYPE_PS4 || type == SDL_CONTROLLER_TYPE_PS5;
}

std::string signOn(const std::string& key) {
  const auto& signs = table.ShapeSigns.contains(key) && bearsShapes() ? table.ShapeSigns : table.Signs;
  const auto sign = signs.find(key);
  return sign == signs.end() ? key : sign->second;
}

// Of the first key, or the first pad button for whoever plays with a pad.
std::string signOf(const std::vector<std::string>& keys) {
  const bool isByPad = Input::PlayedWith() == Input::Means::Pad;
  const auto key = std::ranges::find(keys, isByPad, [](const std::string& one) { return one.starts_with("Pad "); });
  return key == keys.end() ? "" : signOn(*key);
}

void loadKeys() {
  axes.clear();
  buttons.clear();
  table = {};
  if (!DataFiles::Exists("input.json") || !ReadRecord("input.json", table)) return;
  for (const AxisKeys& axis : table.Axes) {
    AxisState& state = named(axes, axis.Name);
    state.less = keysNamed(axis.Less);
    state.more = keysNamed(axis.More);
    state.stick = SDL_GameControllerGetAxisFromString(axis.Stick.c_str());
  }
  for (const ButtonKeys& button : table.Buttons) named(buttons, button.Name).keys = keysNamed(button.Keys);
  uses.clear();
  for (const ButtonState& button : buttons)
    for (int key : button.keys) uses[key];
  for (const AxisState& axis : axes)
    for (int key : keysOf(axis)) uses[key];
}

bool isHeldNow(const ButtonState& button) { return button.onScreen || isAnyDown(button, button.keys); }

void refresh(ButtonState& button) {
  const bool held = isHeldNow(button);
  if (held == button.held) return;
  button.held = held;
  (held ? button.pressedAt : button.releasedAt) = Clock::Frame();
}

float fromKeys(const AxisState& axis) {
  float stick = InputState::Get().Stick(axis.stick);
  if (axis.stick == SDL_CONTROLLER_AXIS_LEFTY || axis.stick == SDL_CONTROLLER_AXIS_RIGHTY)
    stick = -stick;  // up is more
  if (axis.stick >= 0 && isDownFor(axis, keyOf(axis.stick))) return stick;
  return static_cast<float>(isAnyDown(axis, axis.more)) - static_cast<float>(isAnyDown(axis, axis.less));
}

// The presses of this frame whose keys have just been claimed, or must rest.
void takeBackPresses() {
  for (ButtonState& button : buttons) {
    refresh(button);
    if (!button.held && button.pressedAt == Clock::Frame()) button.pressedAt = button.releasedAt = kNever;
  }
}

void readInput() {
  InputState& state = InputState::Get();
  state.BeginFrame();
  state.TakeEvents();
  std::erase_if(claimed, [](const auto& claim) { return !isDown(claim.first); });
  state.MeetInterface();
  noteUses();
  state.MeetInterface();  // again: who plays by touch now has other buttons
  for (ButtonState& button : buttons) refresh(button);
  wasAnyKeyDown = isAnyKeyDown;
  isAnyKeyDown = std::ranges::any_of(uses, [](const auto& use) { return isDown(use.first); });
}

}  // namespace

const std::vector<Input::Finger>& Input::Touches() { return InputState::Get().fingers; }
bool Input::IsTouching() { return !Touches().empty() || isAnyKeyDown || wasAnyKeyDown; }
std::string Input::SignOf(std::string_view name) {
  for (const AxisKeys& axis : table.Axes)
    if (axis.Name == name) return signOf(axis.Less) + "/" + signOf(axis.More);
  const auto button = std::ranges::find(table.Buttons, name, &ButtonKeys::Name);
  return button == table.Buttons.end() ? signOn(std::string(name)) : signOf(button->Keys);
}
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

void Input::Claim(std::string_view name) {
  const auto claim = [&](const std::vector<int>& keys) {
    for (int key : keys)
      if (isDown(key)) claimed.emplace(key, name);
  };
  for (const AxisState& axis : axes)
    if (axis.name == name) claim(keysOf(axis));
  for (const ButtonState& button : buttons)
    if (button.name == name) claim(button.keys);
  takeBackPresses();
}

void Input::Unclaim(std::string_view name) {
  std::erase_if(claimed, [&](const auto& claim) { return claim.second == name; });
  for (ButtonState& button : buttons) button.held = isHeldNow(button);  // that presses nothing anew
}

void Input::BeginWindow() {
  for (auto& [key, use] : uses) use.rest = std::min(use.rest, Clock::RealNow() - use.last);
  takeBackPresses();
}

bool Input::IsKeyHeld(std::string_view key) { return InputState::Get().IsDown(InputState::KeyNamed(key)); }
bool Input::WasKeyPressed(std::string_view key) { return InputState::Get().WentDown(InputState::KeyNamed(key)); }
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
    claimed.clear();
    uses.clear();
    isAnyKeyDown = wasAnyKeyDown = false;
    PlayedWith::Reset();
  };
  return part;
}());
