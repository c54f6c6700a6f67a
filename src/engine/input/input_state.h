#pragma once
#include <SDL.h>

#include <array>
#include <bitset>
#include <unordered_map>
#include <vector>

#include "engine/input/input.h"

// What is down at this moment: fingers, keys and pad buttons, as the events of this frame left it.
class InputState {
 public:
  static InputState& Get();

  void BeginFrame();
  void Add(const SDL_Event& event) { coming_.push_back(event); }
  void TakeEvents();
  // Finds out which new fingers are over the interface. What is there depends on what one plays with.
  void MeetInterface();

  // Keys go by their place on the keyboard, so that another language's layout doesn't move them. Pad buttons ("Pad a",
  // "Pad lefttrigger") and the other mouse buttons ("Mouse middle") count as keys too. -1: there is no such key.
  static int KeyNamed(std::string_view name);
  static bool IsOnPad(int key) { return key >= kPad && key < kMouse; }
  // Also if it went down and up again within this frame, as a trigger may.
  bool IsDown(int key) const { return WentDown(key) || (key >= 0 && keys_[static_cast<size_t>(key)]); }
  bool WentDown(int key) const { return key >= 0 && wentDown_[static_cast<size_t>(key)]; }
  float Stick(int axis) const;  // of the pad that pushes it furthest

  SDL_JoystickID pad = -1;  // the one used last
  std::vector<Input::Finger> fingers;
  Vec2 pointer;
  float wheel = 0;

 private:
  static constexpr int kPad = SDL_NUM_SCANCODES, kTriggers = kPad + SDL_CONTROLLER_BUTTON_MAX, kMouse = kTriggers + 2,
                       kKeys = kMouse + 8;
  static constexpr int64_t kFinger = 1 << 20;  // above all keys; the mouse is the first

  static int64_t sourceOf(const SDL_Event& event);
  bool mustWait(const SDL_Event& event);
  void take(const SDL_Event& event);
  void setKey(int key, bool down);
  void usePad(SDL_JoystickID which);
  void setStick(const SDL_ControllerAxisEvent& moved);
  void losePad(SDL_JoystickID which);
  void press(int64_t source, Vec2 place);
  void move(int64_t source, Vec2 place);
  void release(int64_t source);
  Input::Finger* fingerOf(int64_t source);

  std::vector<SDL_Event> coming_;          // made up, or held back from the last frame
  std::vector<int64_t> acted_, heldBack_;  // who went down or up in this frame, and whose events wait for the next
  std::unordered_map<int64_t, int> fingerIds_;
  std::bitset<kKeys> keys_, wentDown_;
  std::unordered_map<SDL_JoystickID, std::array<float, SDL_CONTROLLER_AXIS_MAX>> sticks_;  // of each pad
};
