#include "engine/input/input_state.h"

#include <algorithm>
#include <map>

#include "engine/app.h"
#include "engine/drawing/window.h"
#include "engine/input/events.h"
#include "engine/objects/find.h"

static std::map<int, std::function<bool(const SDL_Event&)>>& Listeners() {
  static std::map<int, std::function<bool(const SDL_Event&)>> listeners;
  return listeners;
}
static bool (*interfaceTest)(Vec2) = nullptr;

int Events::Listen(std::function<bool(const SDL_Event&)> listener) {
  static int last = 0;
  Listeners()[++last] = std::move(listener);
  return last;
}
void Events::Unlisten(int id) { Listeners().erase(id); }
void Events::SetInterfaceTest(bool (*catches)(Vec2)) { interfaceTest = catches; }
bool Input::IsPointerOverInterface() { return interfaceTest && interfaceTest(Pointer()); }

InputState& InputState::Get() {
  static InputState state;
  return state;
}

// --- names

int InputState::KeyNamed(std::string_view name) {
  auto rest = [&](std::string_view start) { return std::string(name.substr(std::min(name.size(), start.size()))); };
  if (name == "Pad lefttrigger") return kTriggers;
  if (name == "Pad righttrigger") return kTriggers + 1;
  if (name.starts_with("Pad ")) {
    int button = SDL_GameControllerGetButtonFromString(rest("Pad ").c_str());
    return button < 0 ? -1 : kPad + button;
  }
  if (name == "Mouse middle") return kMouse + SDL_BUTTON_MIDDLE;
  if (name == "Mouse right") return kMouse + SDL_BUTTON_RIGHT;
  int key = SDL_GetScancodeFromName(std::string(name).c_str());
  return key == SDL_SCANCODE_UNKNOWN ? -1 : key;
}

// --- one frame

void InputState::BeginFrame() {
  std::erase_if(fingers, [](const Input::Finger& f) { return f.phase == Input::Phase::Ended; });
  for (Input::Finger& f : fingers) {
    f.phase = Input::Phase::Held;
    f.moved = {};
  }
  wheel = 0;
  wentDown_.reset();
  heldBack_.clear();
  acted_.clear();
}

void InputState::TakeEvents() {
  std::vector<SDL_Event> events;
  events.swap(coming_);
  SDL_Event event;
  while (SDL_WasInit(SDL_INIT_EVENTS) && SDL_PollEvent(&event)) events.push_back(event);
  for (const SDL_Event& e : events) {
    if (mustWait(e))
      coming_.push_back(e);
    else if (std::ranges::none_of(Listeners(), [&](const auto& l) { return l.second(e); }))
      take(e);
  }
}

// Whose press or release it is: one finger, one key.
int64_t InputState::sourceOf(const SDL_Event& e) {
  switch (e.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return e.key.keysym.scancode;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      return kPad + e.cbutton.button;
    case SDL_MOUSEMOTION:
      return kFinger;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return e.button.button == SDL_BUTTON_LEFT ? kFinger : kMouse + std::min<int>(e.button.button, 7);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return kFinger + 1 + (e.tfinger.fingerId & 0xFFFFFFFF);
    default:
      return -1;
  }
}

// Each finger and key goes down or up once a frame. A press that is over before the next frame is one for the game all
// the same: its end comes a frame later, and with it whatever the same finger or key did after that.
bool InputState::mustWait(const SDL_Event& e) {
  auto has = [](const std::vector<int64_t>& list, int64_t source) {
    return std::ranges::find(list, source) != list.end();
  };
  int64_t source = sourceOf(e);
  if (source < 0) return false;
  if (has(heldBack_, source)) return true;
  bool moves = e.type == SDL_MOUSEMOTION || e.type == SDL_FINGERMOTION || (e.type == SDL_KEYDOWN && e.key.repeat);
  if (moves) return false;
  bool waits = has(acted_, source);
  (waits ? heldBack_ : acted_).push_back(source);
  return waits;
}

static void tellPaused(bool paused) {
  for (const Ref<Component>& c : Find::Everything())
    if (c) c->appPaused(paused);
}

static Vec2 pixelOfMouse(int x, int y) {
  Vec2 size = Window::PixelSize();
  float scale = size.x / std::max(Window::Size().x, 1.0f);
  return {static_cast<float>(x) * scale, size.y - static_cast<float>(y) * scale};
}
static Vec2 pixelOfFinger(const SDL_TouchFingerEvent& finger) {
  return Vec2{finger.x, 1 - finger.y} * Window::PixelSize();
}

void InputState::take(const SDL_Event& e) {
  int64_t source = sourceOf(e);
  switch (e.type) {
    case SDL_QUIT:
      return App::Quit();
    case SDL_APP_WILLENTERBACKGROUND:
      return tellPaused(true);
    case SDL_APP_DIDENTERFOREGROUND:
      return tellPaused(false);
    case SDL_WINDOWEVENT:
      if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
        fingers.clear();  // their end may never be told
        fingerIds_.clear();
        tellPaused(true);
      }
      if (e.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) tellPaused(false);
      return;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      if (!e.key.repeat) setKey(static_cast<int>(source), e.type == SDL_KEYDOWN);
      return;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      if (e.type == SDL_CONTROLLERBUTTONDOWN) usePad(e.cbutton.which);
      return setKey(static_cast<int>(source), e.type == SDL_CONTROLLERBUTTONDOWN);
    case SDL_CONTROLLERAXISMOTION:
      return setStick(e.caxis);
    case SDL_CONTROLLERDEVICEREMOVED:
      return losePad(e.cdevice.which);
    case SDL_CONTROLLERDEVICEADDED:
      SDL_GameControllerOpen(e.cdevice.which);
      return;
    case SDL_MOUSEWHEEL:
      wheel += e.wheel.preciseY;
      return;
    case SDL_MOUSEMOTION:
      Input::ShowPointer(true);
      return move(source, pixelOfMouse(e.motion.x, e.motion.y));
    case SDL_MOUSEBUTTONDOWN:
      Input::ShowPointer(true);
      if (source < kKeys) return setKey(static_cast<int>(source), true);
      return press(source, pixelOfMouse(e.button.x, e.button.y));
    case SDL_MOUSEBUTTONUP:
      if (source < kKeys) return setKey(static_cast<int>(source), false);
      move(source, pixelOfMouse(e.button.x, e.button.y));
      return release(source);
    case SDL_FINGERDOWN:
      return press(source, pixelOfFinger(e.tfinger));
    case SDL_FINGERMOTION:
      return move(source, pixelOfFinger(e.tfinger));
    case SDL_FINGERUP:
      move(source, pixelOfFinger(e.tfinger));
      return release(source);
  }
}

void InputState::setKey(int key, bool down) {
  size_t k = static_cast<size_t>(key);
  if (down && !keys_[k]) wentDown_[k] = true;
  keys_[k] = down;
}

void InputState::usePad(SDL_JoystickID which) {
  pad = which;
  Input::ShowPointer(false);  // until the mouse is used
}

void InputState::setStick(const SDL_ControllerAxisEvent& moved) {
  constexpr float kPulled = 0.5f, kLetGo = 0.3f;  // apart, for no finger holds a trigger quite still
  sticks_[moved.which][moved.axis] = static_cast<float>(moved.value) / SDL_JOYSTICK_AXIS_MAX;
  if (std::abs(sticks_[moved.which][moved.axis]) > kPulled) usePad(moved.which);
  if (moved.axis < SDL_CONTROLLER_AXIS_TRIGGERLEFT) return;
  const int key = kTriggers + moved.axis - SDL_CONTROLLER_AXIS_TRIGGERLEFT;
  setKey(key, Stick(moved.axis) > (IsDown(key) ? kLetGo : kPulled));
}

float InputState::Stick(int axis) const {
  float furthest = 0;
  for (const auto& [which, sticks] : sticks_) {
    const float way = axis < 0 ? 0 : sticks[static_cast<size_t>(axis)];
    if (std::abs(way) > std::abs(furthest)) furthest = way;
  }
  return furthest;
}

// Before this, SDL has told that all its buttons were let go. What another pad holds stays held.
void InputState::losePad(SDL_JoystickID which) {
  SDL_GameControllerClose(SDL_GameControllerFromInstanceID(which));
  sticks_.erase(which);
}

// --- fingers; the mouse is one

Input::Finger* InputState::fingerOf(int64_t source) {
  auto id = fingerIds_.find(source);
  if (id == fingerIds_.end()) return nullptr;
  auto finger = std::ranges::find_if(
      fingers, [&](const Input::Finger& f) { return f.id == id->second && f.phase != Input::Phase::Ended; });
  return finger == fingers.end() ? nullptr : &*finger;
}

void InputState::press(int64_t source, Vec2 place) {
  pointer = place;
  if (fingerOf(source)) return;
  int id = 0;  // the lowest that is free
  while (std::ranges::any_of(fingers, [&](const Input::Finger& f) { return f.id == id; })) ++id;
  fingerIds_[source] = id;
  fingers.push_back({id, place, {}, Input::Phase::Began, false, source == kFinger});
}

void InputState::MeetInterface() {
  for (Input::Finger& finger : fingers)
    if (finger.phase == Input::Phase::Began) finger.overInterface = interfaceTest && interfaceTest(finger.position);
}

void InputState::move(int64_t source, Vec2 place) {
  pointer = place;
  Input::Finger* finger = fingerOf(source);
  if (!finger || finger->position == place) return;
  finger->moved += place - finger->position;
  finger->position = place;
  if (finger->phase == Input::Phase::Held) finger->phase = Input::Phase::Moved;
}

void InputState::release(int64_t source) {
  if (Input::Finger* finger = fingerOf(source)) finger->phase = Input::Phase::Ended;
  fingerIds_.erase(source);
}
