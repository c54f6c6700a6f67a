#include "engine/input/inject.h"

#include <map>

#include "engine/drawing/window.h"
#include "engine/input/input_state.h"

static std::map<int, Vec2>& Places() {  // where each made-up finger is
  static std::map<int, Vec2> places;
  return places;
}

static void Touch(Uint32 type, Vec2 pixel, int finger) {
  Places()[finger] = pixel;
  Vec2 size = Window::PixelSize();
  SDL_Event event{};
  event.type = type;
  event.tfinger.fingerId = 1000 + finger;  // none of a real screen
  event.tfinger.x = pixel.x / size.x;
  event.tfinger.y = 1 - pixel.y / size.y;
  InputState::Get().Add(event);
}
void Inject::Press(Vec2 pixel, int finger) { Touch(SDL_FINGERDOWN, pixel, finger); }
void Inject::Move(Vec2 pixel, int finger) { Touch(SDL_FINGERMOTION, pixel, finger); }
void Inject::Release(int finger) { Touch(SDL_FINGERUP, Places()[finger], finger); }

static void Key(Uint32 type, std::string_view key) {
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

void Inject::Wheel(float notches) {
  SDL_Event event{};
  event.type = SDL_MOUSEWHEEL;
  event.wheel.preciseY = notches;
  event.wheel.y = static_cast<int>(notches);
  InputState::Get().Add(event);
}
