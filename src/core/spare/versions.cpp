#include "core/spare/versions.h"

#include <algorithm>

#include "engine/base/numbers.h"

using PlusOnlyNumber::isNumerinc;

std::string VersionText::GetVersionText(float versionNumber) {
  const std::string text = Numbers::Shortest(versionNumber / 100);
  const size_t point = text.find('.');
  return point == text.npos ? text + ".00" : point + 2 == text.size() ? text + "0" : text;
}

std::string VersionText::GetVersionText(std::string_view versionText) {
  return GetVersionText(Numbers::FloatOr0(versionText));
}

int VersionText::GetOnlyNumber(std::string_view text) {
  std::string digits(text);
  std::erase_if(digits, [](char c) { return !isNumerinc(c); });
  return Numbers::IntOr0(digits);
}

std::string VersionPlus::Plus(std::string_view text, int index, int plus) {
  std::string result;
  for (size_t at = 0; at < text.size();) {
    const bool isNumber = isNumerinc(text[at]);
    size_t end = at;
    while (end < text.size() && isNumerinc(text[end]) == isNumber) ++end;
    const std::string_view piece = text.substr(at, end - at);
    result += isNumber && index-- == 0 ? Str(Numbers::IntOr0(piece) + plus) : std::string(piece);
    at = end;
  }
  return result;
}

std::string PlusOnlyNumber::GetVersionPlus(std::string_view text, int size) {
  std::string rest(text);
  std::erase_if(rest, isNumerinc);
  return Str(VersionText::GetOnlyNumber(text) + size, rest);
}
