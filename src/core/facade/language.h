#pragma once
#include <string>
#include <string_view>

// The languages in which everything the player reads exists.
enum class GameLanguage { TH = 0, EN = 1 };

bool IsEnglish();  // the player's choice; whatever isn't English counts as Thai

// The text in the player's language: Tr("Please wait", "โปรดรอ...").
inline std::string Tr(std::string_view english, std::string_view thai) {
  return std::string(IsEnglish() ? english : thai);
}
