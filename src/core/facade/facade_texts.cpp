#include <algorithm>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/numbers.h"
#include "engine/base/texts.h"

// Working with what the player reads, in both languages.

namespace {
// The consonants and two old vowels; marks above and below don't count.
bool isThaiLetter(char32_t c) { return (c >= 0x0E01 && c <= 0x0E2E && c != 0x0E26) || c == 0x0E45; }

bool isLatinLetter(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isLatinDigit(char32_t c) { return c >= '0' && c <= '9'; }
bool isDigit(char32_t c) { return isLatinDigit(c) || (c >= 0x0E50 && c <= 0x0E59); }

// Vowels that stand in the line are letters, marks that hang on one aren't.
bool isLetter(char32_t c) {
  const bool isThai = (c >= 0x0E01 && c <= 0x0E30) || c == 0x0E32 || c == 0x0E33 || (c >= 0x0E40 && c <= 0x0E46);
  const bool isAccented = c >= 0xC0 && c <= 0x24F && c != 0xD7 && c != 0xF7;
  return isThai || isLatinLetter(c) || isAccented;
}

template <class Test>
int count(std::string_view text, Test test) {
  return static_cast<int>(std::ranges::count_if(Texts::Characters(text), test));
}

template <class Test>
std::string keep(std::string_view text, Test test) {
  std::vector<char32_t> characters = Texts::Characters(text);
  std::erase_if(characters, [&](char32_t c) { return !test(c); });
  return Texts::FromCharacters(characters.data(), characters.size());
}
}  // namespace

std::string Facade::ToMoneyFormat(std::string_view text) {
  const int32_t number = Numbers::IntOr0(text);
  return number == 0 ? std::string(text) : ToMoneyFormat(number);
}

std::string Facade::ToMoneyFormat(int number) { return Numbers::Grouped(static_cast<int64_t>(number)); }

bool Facade::IsThai(std::string_view text, int maxCount) { return count(text, isThaiLetter) >= maxCount; }

bool Facade::IsEng(std::string_view text, int maxCount) {
  if (text.empty() || text == "\b" || text == " ") return true;
  return count(text, [](char32_t c) { return isLatinLetter(c) || isLatinDigit(c); }) >= maxCount;
}

std::string Facade::GetShortName(std::string_view fullName, int max) {
  const std::string start = Texts::Part(fullName, 0, static_cast<size_t>(std::max(max, 0)));
  return start == fullName ? start : start + "...";
}

int32_t Facade::GetHashCode(std::string_view value) {
  const std::vector<char32_t> characters = Texts::Characters(value);
  uint32_t sum = 0, left = static_cast<uint32_t>(characters.size());
  for (const char32_t c : characters) sum += (c * 31) ^ --left;
  return static_cast<int32_t>(sum);
}

std::string Facade::GetMethodName(std::string_view action) { return std::string(action.substr(action.rfind('.') + 1)); }

std::string Facade::GetText(std::string_view text) {
  return keep(text, [](char32_t c) { return !isDigit(c); });
}

std::string Facade::RemoveIntegers(std::string_view input) {
  return keep(input, [](char32_t c) { return !isLatinDigit(c); });
}

std::string Facade::GetOnlyLetter(std::string_view text) { return keep(text, isLetter); }

std::string Facade::GetLevelName(std::string_view sceneloaded) const {
  if (sceneloaded == "Following") return Tr("Following", "กำลังตาม");
  auto row = std::ranges::find(LevelName, sceneloaded, &NameLevel::SceneName);
  if (row == LevelName.end()) return std::string(sceneloaded);
  return IsEnglish() ? row->NameENG : row->Name;
}

std::string Facade::GetPlayerNameText(std::string_view nameText, Color) const {
  std::string text(nameText);
  if (!Player()) return text;
  return Texts::Replace(std::move(text), "<NAME>", " " + Player()->Name + " ");
}

float Facade::SpeakLength(std::string_view text, GameLanguage language) {
  if (language == GameLanguage::TH) return 0.1f * static_cast<float>(Texts::Length(text));
  return 0.2f * static_cast<float>(std::ranges::count(text, ' ') + 1);
}
