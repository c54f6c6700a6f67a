#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "engine/base/numbers.h"
#include "engine/base/vec.h"

// A line of a save or of a fetched table: fields between separators. Nothing in it is trusted: a field that is missing
// is "", one that is no number reads as 0, and none is large enough to overflow what is added to it.
//
// What is saved tells its fields once, in their order, and is written and read by that one list. A new field goes to
// its end: what an older record lacks keeps the value that it has.
//   struct Letter { std::string From; int64_t Sent = 0;
//                   static auto Stored(auto& r) { return std::tie(r.From, r.Sent); } };
//   Record::Write(Letter::Stored(letter), '|') == "JAY|5400"       Record("JAY|5400", '|').As<Letter>()
class Record {
 public:
  explicit Record(std::string_view text, char separator = ',');
  // Those of a text that have at least so many fields:  AllIn("A|1&B|2&", '&', '|', 2)
  static std::vector<Record> AllIn(std::string_view text, char betweenRecords, char betweenFields, size_t least = 1);
  template <class First, class... More>
  static std::string Of(const First& first, const More&... more) {
    return (Str(first) + ... + Str(',', more));
  }

  // Behind the first `always` fields, empty ones at the end are left out.
  template <class... Fields>
  static std::string Write(const std::tuple<Fields&...>& stored, char separator, size_t always = sizeof...(Fields)) {
    return std::apply([&](auto&... field) { return joined({textOf(field)...}, separator, always); }, stored);
  }
  template <class... Fields>
  void ReadInto(const std::tuple<Fields&...>& stored) const {
    size_t next = 0;
    std::apply([&](auto&... field) { (Read(next++, field), ...); }, stored);
  }
  template <class T>
  T As(T saved = {}) const {
    ReadInto(T::Stored(saved));
    return saved;
  }

  size_t Size() const { return fields_.size(); }  // none for ""
  const std::vector<std::string>& Fields() const { return fields_; }
  const std::string& Text(size_t field) const;
  int32_t Int(size_t field) const;
  float Float(size_t field) const;
  int64_t Time(size_t field) const;          // in game seconds
  int64_t SecondsSince(size_t field) const;  // the game time that stands there; never below 0

  // A field that is missing leaves the value as it is.
  void Read(size_t field, auto& value) const {
    if (field < Size()) read(field, value);
  }

 private:
  void read(size_t field, std::string& text) const { text = Text(field); }
  void read(size_t field, bool& value) const { value = Numbers::ParseBool(Text(field)).value_or(false); }
  void read(size_t field, int32_t& value) const { value = Int(field); }
  void read(size_t field, float& value) const { value = Float(field); }
  void read(size_t field, std::optional<float>& value) const { value = Float(field); }
  void read(size_t field, int64_t& seconds) const;
  void read(size_t field, Vec3& place) const;
  void read(size_t field, std::vector<std::string>& list) const;  // "A|B|", and so an empty one comes last

  static std::string textOf(const auto& value) { return Str(value); }
  static std::string textOf(const std::vector<std::string>& list);
  static std::string textOf(const std::optional<float>& value) { return value ? Str(*value) : ""; }
  static std::string textOf(const Vec3& place);
  static std::string joined(std::vector<std::string> fields, char separator, size_t always);

  std::vector<std::string> fields_;
};
