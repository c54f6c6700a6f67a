#include "core/ext/lists.h"

#include "engine/base/numbers.h"
#include "engine/base/texts.h"

std::vector<std::string> Lists::Read(std::string_view text, char separator) {
  std::vector<std::string> list = Texts::Split(text, separator);
  std::erase_if(list, [](const std::string& piece) { return piece.empty(); });
  return list;
}

std::string Lists::Write(const std::vector<std::string>& list, char separator) {
  std::string text;
  for (const std::string& piece : list)
    if (!piece.empty()) text += piece + separator;
  return text;
}

std::string Lists::Write(Vec3 place) { return Str(place.x, ',', place.y, ',', place.z); }
