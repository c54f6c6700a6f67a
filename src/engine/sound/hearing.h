#pragma once
#include <string>

// Listens to the game where nobody does (--listen): what would go to the speakers is measured, and kept if somebody
// wants it (--record). At the end the log tells the loudest moment and the sound that began most often at once.
namespace Hearing {
bool Begin(const std::string& recording);  // a WAV file, or none; what is there already is gone on with
void Frame();
void End();
bool HasClipped();  // it was so loud that the limiter before the speakers can be heard at work
}  // namespace Hearing
