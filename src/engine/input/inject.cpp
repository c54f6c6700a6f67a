#include "engine/input/inject.h"

#include <map>

#include "engine/drawing/window.h"
#include "engine/input/input_state.h"

static std::map<int, Vec2>& Places() {  // where each made-up finger is
  static std::map<int, Vec2> places;
  return places;
}

static void touch(Uint32 type, Vec2 pixel, int finger) {
  Places()[finger] = pixel;
  Vec2 size = Window::PixelSize();
  SDL_Event event{};
  event.type = type;
  event.tfinger.fingerId = 1000 + finger;  // none of a real screen
  event.tfinger.x = pixel.x / size.x;
  event.tfinger.y = 1 - pixel.y / size.y;
  InputState::Get().Add(event);
}
void Inject::Press(Vec2 pixel, int finger) { touch(SDL_FINGERDOWN, pixel, finger); }
void Inject::Move(Vec2 pixel, int finger) { touch(SDL_FINGERMOTION, pixel, finger); }
void Inject::Release(int finger) { touch(SDL_FINGERUP, Places()[finger], finger); }

void Inject::MouseButton(Vec2 pixel, bool down) {
  SDL_Event event{};
  event.type = down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
  event.button.button = SDL_BUTTON_LEFT;
  event.button.x = static_cast<int>(pixel.x);
  event.button.y = static_cast<int>(Window::PixelSize().y - pixel.y);
  InputState::Get().Add(event);
}

static SDL_Joystick* virtualPad() {
  static SDL_JoystickID plugged = -1;
  if (SDL_Joystick* pad = SDL_JoystickFromInstanceID(plugged); SDL_JoystickGetAttached(pad)) return pad;
  SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");  // a hidden window never has the focus
  if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) return nullptr;
  const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                              SDL_CONTROLLER_BUTTON_MAX, 0);
  SDL_Joystick* pad = SDL_GameControllerGetJoystick(SDL_GameControllerOpen(index));
  plugged = SDL_JoystickInstanceID(pad);
  SDL_JoystickUpdate();  // its first values are taken for those at rest
  return pad;
}

static void padKey(std::string name, bool down) {
  const int way = name.ends_with('-') ? -1 : name.ends_with('+') ? 1 : 0;
  if (way != 0) name.pop_back();
  const int axis = SDL_GameControllerGetAxisFromString(name.c_str());
  const int value = down ? SDL_JOYSTICK_AXIS_MAX * (way < 0 ? -1 : 1) : way != 0 ? 0 : SDL_JOYSTICK_AXIS_MIN;
  const int failed =
      axis >= 0 ? SDL_JoystickSetVirtualAxis(virtualPad(), axis, static_cast<Sint16>(value))
                : SDL_JoystickSetVirtualButton(virtualPad(), SDL_GameControllerGetButtonFromString(name.c_str()), down);
  if (failed) Log::Error("The pad's \"", name, "\" can't be pressed: ", SDL_GetError());
}

static void Key(Uint32 type, std::string_view key) {
  if (constexpr std::string_view kPad = "Pad "; key.starts_with(kPad))
    return padKey(std::string(key.substr(kPad.size())), type == SDL_KEYDOWN);
  SDL_Event event{};
  event.type = type;
  event.key.keysym.scancode = SDL_GetScancodeFromName(std::string(key).c_str());
  event.key.keysym.sym = SDL_GetKeyFromScancode(event.key.keysym.scancode);
  if (event.key.keysym.scancode == SDL_SCANCODE_UNKNOWN) return Log::Error("There is no key \"", key, "\" to press");
  InputState::Get().Add(event);
}
void Inject::HoldKey(std::string_view key) { Key(SDL_KEYDOWN, key); }
void Inject::ReleaseKey(std::string_view key) { Key(SDL_KEYUP, key); }

// As a keyboard does it: a few letters an event, never half of one.
void Inject::Type(std::string_view text) {
  while (!text.empty()) {
    size_t length = std::min(text.size(), sizeof(SDL_TextInputEvent::text) - 1);
    while (length < text.size() && length > 0 && (text[length] & 0xC0) == 0x80) --length;
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    text.copy(event.text.text, length);
    InputState::Get().Add(event);
    text.remove_prefix(std::max<size_t>(length, 1));
  }
}
