#include "engine/base/texts.h"

namespace {
constexpr char32_t kBroken = 0xFFFD;

// The character that begins at a place, which moves on behind it. A broken byte counts as one character.
char32_t next(std::string_view text, size_t& at) {
  auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0; };
  unsigned first = byte(at++);
  if (first < 0x80) return first;
  int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first > 0xF4) return kBroken;
  char32_t character = first & (0x3F >> more);
  for (int i = 0; i < more; i++) {
    unsigned follower = byte(at + static_cast<size_t>(i));
    if ((follower & 0xC0) != 0x80) return kBroken;
    character = character << 6 | (follower & 0x3F);
  }
  constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
  if (character < least[more] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) return kBroken;
  at += static_cast<size_t>(more);
  return character;
}

void append(std::string& to, char32_t c) {
  if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = kBroken;
  auto add = [&](char32_t byte) { to += static_cast<char>(byte); };
  if (c < 0x80) return add(c);
  if (c < 0x800) {
    add(0xC0 | c >> 6);
  } else {
    if (c < 0x10000) {
      add(0xE0 | c >> 12);
    } else {
      add(0xF0 | c >> 18);
      add(0x80 | (c >> 12 & 0x3F));
    }
    add(0x80 | (c >> 6 & 0x3F));
  }
  add(0x80 | (c & 0x3F));
}

bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// Where a tag that begins here ends (behind its ">"), or `at` where no tag begins: "5 < 6" is none.
size_t tagEnd(std::string_view text, size_t at) {
  size_t name = at + 1;
  if (name < text.size() && text[name] == '/') name++;
  if (name >= text.size() || !(isLetter(text[name]) || text[name] == '#')) return at;
  size_t end = text.find_first_of("<>", name);
  return end != text.npos && text[end] == '>' ? end + 1 : at;
}
}  // namespace

namespace Texts {
size_t Length(std::string_view text) {
  size_t count = 0;
  for (size_t at = 0; at < text.size(); count++) next(text, at);
  return count;
}

std::string Part(std::string_view text, size_t from, size_t count) {
  size_t at = 0;
  for (; from > 0 && at < text.size(); from--) next(text, at);
  size_t start = at;
  for (; count > 0 && at < text.size(); count--) next(text, at);
  return std::string(text.substr(start, at - start));
}

std::vector<char32_t> Characters(std::string_view text) {
  std::vector<char32_t> characters;
  characters.reserve(text.size());
  for (size_t at = 0; at < text.size();) characters.push_back(next(text, at));
  return characters;
}

std::string FromCharacters(const char32_t* from, size_t count) {
  std::string text;
  for (size_t i = 0; i < count; i++) append(text, from[i]);
  return text;
}

size_t Utf16Length(std::string_view text) {
  size_t length = 0;
  for (size_t at = 0; at < text.size();) length += next(text, at) > 0xFFFF ? 2 : 1;
  return length;
}

std::vector<std::string> Split(std::string_view text, char at) {
  std::vector<std::string> parts;
  for (size_t end; (end = text.find(at)) != text.npos; text.remove_prefix(end + 1))
    parts.emplace_back(text.substr(0, end));
  parts.emplace_back(text);
  return parts;
}

std::string Join(const std::vector<std::string>& parts, std::string_view between) {
  std::string text;
  for (const std::string& part : parts) {
    if (&part != &parts.front()) text += between;
    text += part;
  }
  return text;
}

std::string Replace(std::string text, std::string_view what, std::string_view with) {
  if (what.empty()) return text;
  for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) text.replace(at, what.size(), with);
  return text;
}

std::string Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\v\f";
  size_t from = text.find_first_not_of(blanks);
  if (from == text.npos) return {};
  return std::string(text.substr(from, text.find_last_not_of(blanks) + 1 - from));
}

std::string Lower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c;
  return lower;
}

std::string Upper(std::string_view text) {
  std::string upper(text);
  for (char& c : upper) c = c >= 'a' && c <= 'z' ? static_cast<char>(c - ('a' - 'A')) : c;
  return upper;
}

std::string WithoutTags(std::string_view text) {
  std::string plain;
  for (size_t at = 0; at < text.size();) {
    size_t end = text[at] == '<' ? tagEnd(text, at) : at;
    if (end == at) {
      plain += text[at++];
      continue;
    }
    if (Lower(text.substr(at, end - at)) == "<br>") plain += '\n';
    at = end;
  }
  return plain;
}
}  // namespace Texts

std::string Texts::AsTyped(std::string text) { return Replace(std::move(text), "<", "<\u200B"); }
