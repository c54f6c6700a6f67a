#pragma once
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

// Working with text as players see it: UTF-8 inside, counted in characters outside.
namespace Texts {
size_t Length(std::string_view text);  // in characters, not bytes
std::string Part(std::string_view text, size_t from,
                 size_t count = std::string::npos);       // characters [from, from + count)
std::vector<char32_t> Characters(std::string_view text);  // broken bytes become U+FFFD
std::string FromCharacters(const char32_t* from, size_t count);
size_t Utf16Length(std::string_view text);  // as some stored lengths count

std::vector<std::string> Split(std::string_view text, char at);  // empty pieces are kept
std::string Join(const std::vector<std::string>& parts, std::string_view between);
std::string Replace(std::string text, std::string_view what, std::string_view with);
std::string Trim(std::string_view text);
std::string Lower(std::string_view text);  // Latin letters only
std::string Upper(std::string_view text);
std::string WithoutTags(std::string_view text);  // "<b>Hi</b>" -> "Hi"
std::string AsTyped(std::string text);           // looks the same, but nothing in it is read as a tag
inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }
}  // namespace Texts
