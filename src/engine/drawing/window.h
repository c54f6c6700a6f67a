#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/vec.h"

struct SDL_Window;

// The game's window with its OpenGL ES 3 context. Without a display it is a hidden one, drawn by the processor:
// pictures come out the same.
namespace Window {
// False where there are no graphics; the log tells why.
bool Open(int width, int height, bool hidden, const std::string& title = "");
void Close();
bool IsOpen();
bool IsHidden();
Vec2 PixelSize();  // without a window, what was asked for
Vec2 Size();       // as SetSize takes it, in the desktop's units: on a scaled screen each is several pixels
void SetSize(int width, int height);
void SetIcon(std::vector<uint32_t> colors, int columns);  // where the desktop lists its windows
SDL_Window* Handle();
void* Context();
void Present();  // shows what was drawn
}  // namespace Window
