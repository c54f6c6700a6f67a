#include "core/store/identifiers.h"

#include <algorithm>
#include <set>

#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/chance.h"
#include "engine/base/numbers.h"
#include "engine/base/texts.h"
#include "engine/storage/ciphers.h"
#include "engine/time/clock.h"

namespace {
constexpr int64_t kCountFrom = 8 * 3600;  // 1970-01-01 08:00 UTC
constexpr int kWholeIdentifier = 99;      // from this length on the long form is given

bool isIdLetter(char c) { return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'F') || c == '-'; }

std::string hex(uint32_t number) {
  std::string text;
  do text.insert(text.begin(), "0123456789ABCDEF"[number & 15]);
  while (number >>= 4);
  return text;
}

std::string randomBytes() {
  std::string bytes;
  for (uint64_t half : {Chance::Bits(), Chance::Bits()})
    for (int shift = 0; shift < 64; shift += 8) bytes += static_cast<char>(half >> shift);
  return bytes;
}
}  // namespace

bool IsUniqueID(std::string_view text) {
  if (!std::ranges::all_of(text, isIdLetter)) return false;
  std::vector<std::string> numbers = Texts::Split(text, '-');
  return numbers.size() == 3 && std::ranges::none_of(numbers, &std::string::empty);
}

bool BelongsTo(std::string_view key, std::string_view uid) {
  if (uid.empty()) return false;
  for (size_t at = 0; (at = key.find(uid, at)) != key.npos; at++) {
    size_t end = at + uid.size();
    if (end == key.size() || !isIdLetter(key[end])) return true;
  }
  return false;
}

std::string Facade::GetUniqueID() {
  // A scene may make hundreds of things within one second, and two of a name would share one save.
  static std::string second;
  static std::set<int> given;
  std::string now = hex(static_cast<uint32_t>(Clock::UnixTime() - kCountFrom)) + "-" +
                    hex(static_cast<uint32_t>(Numbers::RoundEven(Clock::Now())));
  if (now != second) given.clear();
  second = now;
  int number = Chance::Whole(0, 1000000);
  while (!given.insert(number).second) number = Chance::Whole(0, 1000000);
  return now + "-" + hex(static_cast<uint32_t>(number));
}

std::string Facade::GenUID(int count) {
  if (count >= kWholeIdentifier) {
    std::string text = Ciphers::ToHex(randomBytes());
    for (size_t at : {20, 16, 12, 8}) text.insert(at, "-");
    return text;
  }
  std::string text;
  do {
    text = Ciphers::ToBase64(randomBytes());
    std::erase_if(text, [](char c) { return c == '=' || c == '+' || c == '/'; });
  } while (text.size() < 10);
  return Texts::Part(text, 0, static_cast<size_t>(std::max(count, 0)));
}

std::string Facade::GenUnqueID() {
  std::string digits = Ciphers::ToHex(Ciphers::RandomBytes(16));
  digits[12] = '4';
  digits[16] = "89ab"[digits[16] & 3];
  for (const size_t dash : {20u, 16u, 12u, 8u}) digits.insert(dash, "-");
  return digits;
}

void Facade::GenerateNewSaveID() {
  SaveID = GenUID(10);
  SaveTool::SetString("SAVEID", SaveID);
}
