#include "engine/text/line_breaks.h"

#include <thai/thwbrk.h>

#include <algorithm>
#include <string_view>

#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/data/data_files.h"
#include "engine/data/record_file.h"
#include "engine/objects/class_table.h"
#include "engine/text/shaping.h"

// data/words.json: what the dictionary takes apart, as most names.
struct OwnWords {
  std::vector<std::string> Thai;
};
RECORD(OwnWords) { FIELDS(Thai) }

namespace {
constexpr char32_t kZeroWidthSpace = 0x200B;
constexpr char32_t kRepeat = 0x0E46;  // a space may stand before it, but no line begins with it
// Signs that stay with what stands before or after them.
constexpr std::u32string_view kNeverFirst = U".,:;!?)]}%”’…\u0E2F\"'";
constexpr std::u32string_view kNeverLast = U"([{“‘฿$#+\"'";

bool isLetter(char32_t c) { return (c | 32) >= U'a' && (c | 32) <= U'z'; }
bool isSpace(char32_t c) { return c == U' ' || c == U'\t' || c == kZeroWidthSpace; }
bool isOneOf(std::u32string_view signs, char32_t c) { return signs.find(c) != signs.npos; }

ThBrk* dictionary() {
  static ThBrk* const loaded = [] {
    ThBrk* brk = th_brk_new(nullptr);
    if (!brk) Log::Warning("No dictionary of Thai words (package libthai-data): Thai lines break only at spaces");
    return brk;
  }();
  return loaded;
}

void breakThai(const std::vector<char32_t>& text, size_t from, size_t to, std::vector<bool>& mayBegin) {
  if (to - from < 2 || !dictionary()) return;  // only Thai waits until it is read
  std::vector<thwchar_t> word(text.begin() + static_cast<long>(from), text.begin() + static_cast<long>(to));
  word.push_back(0);
  std::vector<int> positions(word.size());
  int count = th_brk_wc_find_breaks(dictionary(), word.data(), positions.data(), positions.size());
  for (int i = 0; i < count; ++i)
    if (positions[i] > 0 && from + positions[i] < to) mayBegin[from + positions[i]] = true;
}

const std::vector<std::vector<char32_t>>& ownWords() {
  static const auto words = [] {
    OwnWords file;
    if (DataFiles::Exists("words.json")) ReadRecord("words.json", file);
    std::vector<std::vector<char32_t>> read;
    for (const std::string& word : file.Thai) read.push_back(Texts::Characters(word));
    return read;
  }();
  return words;
}
const bool wordsAreChecked = DataFiles::AddReader("words.json", [] { ownWords(); });

void keepWhole(const std::vector<char32_t>& word, const std::vector<char32_t>& text, std::vector<bool>& mayBegin) {
  for (auto at = text.begin(); (at = std::search(at, text.end(), word.begin(), word.end())) != text.end(); ++at)
    std::fill_n(mayBegin.begin() + (at - text.begin()) + 1, word.size() - 1, false);
}
}  // namespace

std::vector<bool> FindLineBreaks(const std::vector<char32_t>& text) {
  std::vector<bool> mayBegin(text.size(), false);
  for (size_t i = 1; i < text.size(); ++i) {
    char32_t before = text[i - 1], here = text[i];
    if (isSpace(before) || (before == U'-' && isLetter(here))) mayBegin[i] = true;
    if (IsThai(before) != IsThai(here) && (isLetter(before) || isLetter(here))) mayBegin[i] = true;
  }
  for (size_t from = 0; from < text.size();) {
    size_t to = from;
    while (to < text.size() && IsThai(text[to])) ++to;
    breakThai(text, from, to, mayBegin);
    from = to + 1;
  }
  for (const std::vector<char32_t>& word : ownWords()) keepWhole(word, text, mayBegin);
  for (size_t i = 1; i < text.size(); ++i) {
    bool isJoined = !isSpace(text[i - 1]) && (isOneOf(kNeverFirst, text[i]) || isOneOf(kNeverLast, text[i - 1]));
    if (isJoined || isSpace(text[i]) || text[i] == kRepeat) mayBegin[i] = false;
  }
  return mayBegin;
}
