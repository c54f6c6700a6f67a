#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

// What the player does. A mouse press is a touch, and a held key counts as touching. A released touch is still listed,
// as ended, in the frame of its release.
namespace Input {
enum class Phase { Began, Moved, Held, Ended };
struct Finger {
  int id = 0;
  Vec2 position, moved;  // pixels, origin at the lower left
  Phase phase = Phase::Began;
  bool overInterface = false;  // it began on an element that catches touches
  bool isMouse = false;
};
const std::vector<Finger>& Touches();
bool IsTouching();                       // a finger, a mouse button or a key of the game is down
enum class Means { Finger, Keys, Pad };  // the mouse is a finger
Means PlayedWith();                      // what was used last, but for clicks beside the keys (played_with.h)
Vec2 Pointer();
float Wheel();
bool IsPointerOverInterface();

// Named axes ("Horizontal", "Vertical") and buttons ("Hit", "JumpUp", "Sit", ...), fed alike by the on-screen controls,
// the keyboard and pads; data/input.json tells the keys.
float Axis(std::string_view name);
bool IsHeld(std::string_view button);
bool WasPressed(std::string_view button);  // in this frame
bool WasReleased(std::string_view button);
// What is written on the keys of a button or axis, or on the pad for who plays with one; or on one key ("Pad a").
std::string SignOf(std::string_view name);
// The on-screen controls write here. What they set holds until they set something else.
void SetAxis(std::string_view name, float value);
void SetHeld(std::string_view button, bool held);
// The keys that are held for this axis or button now count for no other one, until they are let go.
void Claim(std::string_view name);
void Unclaim(std::string_view name);
// A window has come. What is held, or was a moment ago, was meant for the game: it acts in windows only after a
// moment's rest.
void BeginWindow();

bool IsKeyHeld(std::string_view key);  // "F1", "Escape", "A", "Pad start", "Mouse middle"
bool WasKeyPressed(std::string_view key);
void ShowPointer(bool on);
bool IsPointerShown();
}  // namespace Input

// A flat area in the world that can be tapped. "Select" or whatever the game sends is up to the game: this only
// answers.
class PickArea : public Component {
 public:
  Vec2 Offset, Size{1, 1};
  // All areas under a point of the screen, nearest to the camera first.
  static std::vector<Ref<PickArea>> Under(Vec2 screen);
  Box Bounds() const;
};
