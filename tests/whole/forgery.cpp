#include "whole/forgery.h"

#include <algorithm>
#include <limits>

#include "core/ext/ext.h"
#include "engine/base/numbers.h"
#include "engine/base/texts.h"

namespace {
constexpr const char* kSigns = ",&|#$*!@^+/:;";
constexpr const char* kForgedTexts[] = {"", "", "2147483647", "9000000000000000000", "-2147483648", "NOSUCHTHING"};

bool EndsInSign(const std::string& text) { return !text.empty() && text.find_last_of(kSigns) == text.size() - 1; }

std::vector<std::string> RecordsOf(const std::string& text) {
  return EndsInSign(text) ? Texts::Split(text.substr(0, text.size() - 1), text.back()) : std::vector{text};
}

// Where each field begins; one more entry tells the end.
std::vector<size_t> FieldStarts(const std::string& record) {
  std::vector<size_t> starts{0};
  for (size_t sign = 0; (sign = record.find_first_of(kSigns, sign)) != record.npos;) starts.push_back(++sign);
  starts.push_back(record.size() + 1);
  return starts;
}

bool HasFields(const std::string& key, const std::string& text) {
  return key != "CHAR" && text.find_first_of(kSigns) != text.npos;  // without its line in CHAR nobody can be played
}

// The keys and ids in a record.
std::vector<std::string> NamesIn(const std::string& record) {
  std::vector<std::string> names;
  const std::vector<size_t> starts = FieldStarts(record);
  for (size_t i = 0; i + 1 < starts.size(); ++i) {
    const std::string field = record.substr(starts[i], starts[i + 1] - starts[i] - 1);
    if (!field.empty() && !Numbers::ParseFloat(field) && field != "True" && field != "False") names.push_back(field);
  }
  return names;
}

std::string SpoiledField(std::string record, size_t field, Forgery::Way way) {
  const std::vector<size_t> starts = FieldStarts(record);
  if (way == Forgery::kCutShort) return record.substr(0, (starts[field] + starts[field + 1] - 1) / 2);
  return record.replace(starts[field], starts[field + 1] - starts[field] - 1, kForgedTexts[way]);
}

std::string SpoiledText(const std::string& text, Forgery::Way way) {
  if (way == Forgery::kCutShort) return text.substr(0, text.size() / 2);
  if (way != Forgery::kVast || Numbers::ParseFloat(text)) return kForgedTexts[way];
  return Texts::Join(std::vector(20, text), "");
}

template <class Number>
SaveStore::Value SpoiledNumber(Forgery::Way way) {
  if (way == Forgery::kCutShort) return Number{0};
  if (way == Forgery::kHuge) return Number{99999};
  if (way == Forgery::kVast) return std::numeric_limits<Number>::max();
  if (way == Forgery::kNegative) return std::numeric_limits<Number>::lowest();
  return kForgedTexts[way];
}

SaveStore::Value Spoiled(const SaveStore::Value& value, Forgery::Way way) {
  if (const std::string* text = std::get_if<std::string>(&value)) return SpoiledText(*text, way);
  return std::holds_alternative<float>(value) ? SpoiledNumber<float>(way) : SpoiledNumber<int32_t>(way);
}

std::vector<std::vector<std::string>> GroupsOf(const SaveStore::Values& save) {
  const size_t shared = save.size() / 6;
  std::vector<std::vector<std::string>> groups(shared);
  size_t dealt = 0;
  for (const auto& [key, value] : save) {
    if (key == "CHAR" || key.ends_with("_NAME") || key.starts_with("StayingScene") || key.starts_with("GAMETIME"))
      groups.push_back({key});
    else
      groups[dealt++ % shared].push_back(key);
  }
  return groups;
}

std::string TextOf(const SaveStore::Values& save, const std::string& key) {
  const auto found = save.find(key);
  return found == save.end() ? "" : std::visit([](const auto& value) { return Str(value); }, found->second);
}
}  // namespace

std::vector<Forgery> Forgery::AllOf(const SaveStore::Values& save) {
  std::vector<Forgery> all;
  size_t mostFields = 0;
  for (const auto& [key, value] : save)
    for (const std::string& record : RecordsOf(TextOf(save, key)))
      mostFields = std::max(mostFields, FieldStarts(record).size() - 1);
  for (size_t field = 0; field < mostFields; ++field)
    for (size_t turn = 0; turn <= kWhole; ++turn) all.push_back({{}, field, turn});
  for (const std::vector<std::string>& keys : GroupsOf(save))
    for (size_t turn = 0; turn < kWhole; ++turn) all.push_back({keys, 0, turn});
  return all;
}

Forgery::Way Forgery::wayFor(const std::string& key, const std::string& text, size_t record) const {
  if (!keys.empty()) return Ext::Has(keys, key) ? Way(turn) : kWhole;
  const bool hasField = HasFields(key, text) && field + 1 < FieldStarts(RecordsOf(text)[record]).size();
  return hasField ? Way((turn + record) % (kWhole + 1)) : kWhole;
}

void Forgery::ApplyTo(SaveStore::Values& save) const {
  for (auto& [key, value] : save) {
    std::string* text = std::get_if<std::string>(&value);
    if (Ext::Has(keys, key)) value = Spoiled(value, Way(turn));
    if (!keys.empty() || !text) continue;
    std::vector<std::string> records = RecordsOf(*text);
    for (size_t i = 0; i < records.size(); ++i)
      if (const Way way = wayFor(key, *text, i); way != kWhole) records[i] = SpoiledField(records[i], field, way);
    const std::string sign = EndsInSign(*text) ? text->substr(text->size() - 1) : "";
    *text = Texts::Join(records, sign) + sign;
  }
}

std::string Forgery::Name() const {
  constexpr const char* kNames[] = {"emptied", "cut short", "huge", "vast", "negative", "unknown", "whole"};
  return Str(keys.empty() ? Str("field ", field, ", in the first record") : Texts::Join(keys, ", "), " ", kNames[turn]);
}

bool Forgery::Touches(std::string_view partOfKey) const {
  return keys.empty() || std::ranges::any_of(keys, [&](const auto& key) { return Texts::Contains(key, partOfKey); });
}

std::vector<std::string> Forgery::Losses(const SaveStore::Values& before, const SaveStore::Values& trueAfter,
                                         const SaveStore::Values& forgedAfter) const {
  std::vector<std::string> losses;
  for (const auto& [key, value] : before) {
    const std::string was = TextOf(before, key), kept = TextOf(trueAfter, key), is = TextOf(forgedAfter, key);
    const std::vector<std::string> records = RecordsOf(was);
    bool isWhole = true;
    std::string names;
    for (size_t i = 0; i < records.size(); ++i) {
      const bool isSpoiled = wayFor(key, was, i) != kWhole;
      isWhole &= !isSpoiled;
      for (const std::string& name : NamesIn(isSpoiled ? "" : records[i]))
        if (Texts::Contains(kept, name) && !Texts::Contains(is, name)) names += " " + name;
    }
    if (!names.empty()) losses.push_back(Str(key, " lacks", names));
    if (isWhole && NamesIn(was).empty() && kept == was && is != was)
      losses.push_back(Str(key, " is ", is, " and was ", was));
  }
  return losses;
}
