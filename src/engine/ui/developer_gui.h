#pragma once
#include <string>

struct ImFont;

// Windows for developers, drawn with Dear ImGui inside `drawGui`. Also the way to put lines over the running game.
namespace DeveloperGui {
// The font of this file, from the next frame on. Until then, or when there is no such file, none: the usual one.
ImFont* Font(const std::string& file);
void SetFontSize(float pixels);  // in the present window, from here on
}  // namespace DeveloperGui
