#include "core/ext/record.h"

#include <algorithm>

#include "core/clock/timers.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"

namespace {
constexpr int32_t kLargestWhole = 100'000'000;  // more than all the money, and twenty can be added up
constexpr float kLargestValue = 1e9f;
constexpr int64_t kLatestSecond = int64_t{1} << 40;
}  // namespace

Record::Record(std::string_view text, char separator) {
  if (!text.empty()) fields_ = Texts::Split(text, separator);
}

std::vector<Record> Record::AllIn(std::string_view text, char betweenRecords, char betweenFields, size_t least) {
  std::vector<Record> records;
  for (const std::string& piece : Texts::Split(text, betweenRecords))
    if (Record record(piece, betweenFields); record.Size() >= least) records.push_back(std::move(record));
  return records;
}

const std::string& Record::Text(size_t field) const {
  static const std::string missing;
  return field < Size() ? fields_[field] : missing;
}
int32_t Record::Int(size_t field) const {
  return std::clamp(Numbers::IntOr0(Text(field)), -kLargestWhole, kLargestWhole);
}
float Record::Float(size_t field) const {
  return std::clamp<float>(Numbers::FloatOr0(Text(field)), -kLargestValue, kLargestValue);
}
int64_t Record::Time(size_t field) const {
  return std::clamp(Numbers::Int64Or0(Text(field)), -kLatestSecond, kLatestSecond);
}

int64_t Record::SecondsSince(size_t field) const {
  int64_t then = GameNow();
  Read(field, then);
  return std::clamp(GameNow() - then, int64_t{0}, kLatestSecond);
}

void Record::read(size_t field, int64_t& seconds) const { seconds = std::max(Time(field), int64_t{0}); }
void Record::read(size_t field, Vec3& place) const { place = Facade::StrToPos(Text(field)); }
void Record::read(size_t field, std::vector<std::string>& list) const { list = Texts::Split(Text(field), '|'); }

std::string Record::textOf(const std::vector<std::string>& list) { return Ext::WriteList(list, '|'); }
std::string Record::textOf(const Vec3& place) { return Ext::WriteList(place); }

std::string Record::joined(std::vector<std::string> fields, char separator, size_t always) {
  while (fields.size() > always && fields.back().empty()) fields.pop_back();
  return Texts::Join(fields, {&separator, 1});
}
