#pragma once
#include <string>

struct ImFont;

namespace DeveloperGui {
// The font of this file, from the next frame on. Until then, or when there is no such file, none: the usual one.
ImFont* Font(const std::string& file);
}  // namespace DeveloperGui
