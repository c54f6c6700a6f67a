#include "core/ext/versions.h"

#include <algorithm>

#include "engine/base/numbers.h"

namespace {
bool isDigit(char c) { return c >= '0' && c <= '9'; }
}  // namespace

std::string VersionText::GetVersionText(int versionNumber) {
  return Str(versionNumber / 100, ".", Numbers::Padded(versionNumber % 100, 2));
}

int VersionText::GetOnlyNumber(std::string_view text) {
  std::string digits(text);
  std::erase_if(digits, [](char c) { return !isDigit(c); });
  return Numbers::IntOr0(digits);
}

std::string VersionPlus::Plus(std::string_view text, int index, int plus) {
  std::string result;
  for (size_t at = 0; at < text.size();) {
    const bool isNumber = isDigit(text[at]);
    size_t end = at;
    while (end < text.size() && isDigit(text[end]) == isNumber) ++end;
    const std::string_view piece = text.substr(at, end - at);
    result += isNumber && index-- == 0 ? Str(Numbers::IntOr0(piece) + plus) : std::string(piece);
    at = end;
  }
  return result;
}

std::string PlusOnlyNumber::GetVersionPlus(std::string_view text, int size) {
  std::string rest(text);
  std::erase_if(rest, isDigit);
  return Str(VersionText::GetOnlyNumber(text) + size, rest);
}
