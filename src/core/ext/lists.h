#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/vec.h"

// Lists as the game keeps them, and as it saves those of texts: "A,B,", where empty pieces don't count.
namespace Lists {
std::vector<std::string> Read(std::string_view text, char separator = ',');
std::string Write(const std::vector<std::string>& list, char separator = ',');  // each piece followed by one
std::string Write(Vec3 place);  // "1.5,0,-2", which Quorvel.StrToPos reads

template <class T, class Value>
bool Has(const std::vector<T>& list, const Value& value) {
  return std::ranges::find(list, value) != list.end();
}
inline void AddOnce(std::vector<std::string>& list, std::string_view text) {
  if (!Has(list, text)) list.emplace_back(text);
}
inline void RemoveFirst(std::vector<std::string>& list, std::string_view text) {
  if (auto found = std::ranges::find(list, text); found != list.end()) list.erase(found);
}
}  // namespace Lists
