#pragma once
#include <string>
#include <string_view>

// Version numbers as texts.
namespace VersionText {
std::string GetVersionText(float versionNumber);  // 105 -> "1.05"
std::string GetVersionText(std::string_view versionText);
int GetOnlyNumber(std::string_view text);  // "v1.2" -> 12
}  // namespace VersionText

namespace VersionPlus {
// The text with one of its numbers raised: Plus("1.2.9", 2, 1) -> "1.2.10".
std::string Plus(std::string_view text, int index, int plus);
}  // namespace VersionPlus

namespace PlusOnlyNumber {
constexpr bool isNumerinc(char c) { return c >= '0' && c <= '9'; }
// All digits as one number, raised, before everything else: GetVersionPlus("1.2.3b", 1) -> "124..b".
std::string GetVersionPlus(std::string_view text, int size);
}  // namespace PlusOnlyNumber
