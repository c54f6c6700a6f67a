#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/vec.h"

// Lists of texts as the game keeps and saves them: "A,B,", where empty pieces don't count.
namespace Lists {
std::vector<std::string> Read(std::string_view text, char separator = ',');
std::string Write(const std::vector<std::string>& list, char separator = ',');  // each piece followed by one
std::string Write(Vec3 place);  // "1.5,0,-2", which Quorvel.StrToPos reads

inline bool Has(const std::vector<std::string>& list, std::string_view text) {
  return std::ranges::find(list, text) != list.end();
}
inline void AddOnce(std::vector<std::string>& list, std::string_view text) {
  if (!Has(list, text)) list.emplace_back(text);
}
inline void RemoveFirst(std::vector<std::string>& list, std::string_view text) {
  if (auto found = std::ranges::find(list, text); found != list.end()) list.erase(found);
}
}  // namespace Lists
