#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/pictures/picture.h"

// The machine the game runs on. What a device can't do does nothing here.
namespace Device {
enum class Haptic { Light, Medium, Heavy };
enum class Platform { Desktop, Android, Other };

std::string Id();  // the same at every start
std::string TypeName();
Platform Kind();
std::string Language();  // of the system: "th", "en"...; empty when it doesn't tell
bool IsThai();
float Battery();  // 0..1, or -1
std::optional<float>
Tilt();  // degrees by which it has been tipped forward since the last call; none without a gyroscope
int MemoryMegabytes();
long UsedMemory();  // bytes of this process
struct HeapSize {
  int64_t used = 0, reserved = 0;
};
HeapSize Heap();

std::string Clipboard();
void SetClipboard(const std::string& text);
bool OpenWebPage(const std::string& address);  // http and https only, without a shell
void Pulse(Haptic strength);
// The mouse pointer; none is the system's. It points with `tip`, a share of the picture from its upper left.
void SetPointer(const Picture& picture, Vec2 tip);
void GiveBackMemory();  // what the program has freed
void KeepScreenOn(bool on);
bool MayWritePictures();  // into the gallery; asks for it where a device wants to be asked
bool SaveToGallery(const Picture& picture, const std::string& album, const std::string& name);
void Restart(const std::string& scene = {});  // begins in this place, else as the game was started
}  // namespace Device
