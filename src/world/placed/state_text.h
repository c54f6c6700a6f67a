#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/numbers.h"

// What a thing of the world remembers, as it stands in the save: fields between commas. A field that is missing leaves
// its value as it is, one that is no number reads as 0, and none is large enough to overflow what is added to it.
class StateText {
 public:
  explicit StateText(std::string_view text, char separator = ',');

  template <class First, class... More>
  static std::string Of(const First& first, const More&... more) {
    return (Str(first) + ... + Str(',', more));
  }

  size_t Size() const { return fields_.size(); }  // none for ""
  std::string Text(size_t field) const { return field < Size() ? fields_[field] : ""; }
  void Read(size_t field, float& value) const;
  void Read(size_t field, int32_t& value) const;
  void Read(size_t field, int64_t& seconds) const;
  int64_t SecondsSince(size_t field) const;  // the game time that stands there; never below 0

 private:
  std::vector<std::string> fields_;
};

int64_t GameNow();  // game seconds since the world began

// For work that is done once a second.
class SecondTick {
 public:
  bool IsDue();

 private:
  double last_ = 0;
};
