#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/numbers.h"

// A line of a save or of a fetched table: fields between separators. Nothing in it is trusted: a field that is missing
// is "", one that is no number reads as 0, and none is large enough to overflow what is added to it.
class Record {
 public:
  explicit Record(std::string_view text, char separator = ',');
  // Those of a text that have at least so many fields:  AllIn("A|1&B|2&", '&', '|', 2)
  static std::vector<Record> AllIn(std::string_view text, char betweenRecords, char betweenFields, size_t least = 1);
  template <class First, class... More>
  static std::string Of(const First& first, const More&... more) {
    return (Str(first) + ... + Str(',', more));
  }

  size_t Size() const { return fields_.size(); }  // none for ""
  const std::vector<std::string>& Fields() const { return fields_; }
  const std::string& Text(size_t field) const;
  int32_t Int(size_t field) const;
  float Float(size_t field) const;
  int64_t Time(size_t field) const;          // in game seconds
  int64_t SecondsSince(size_t field) const;  // the game time that stands there; never below 0

  // A field that is missing leaves the value as it is.
  void Read(size_t field, float& value) const;
  void Read(size_t field, int32_t& value) const;
  void Read(size_t field, int64_t& seconds) const;

 private:
  std::vector<std::string> fields_;
};
