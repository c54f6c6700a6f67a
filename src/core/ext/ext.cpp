#include "core/ext/ext.h"

std::vector<std::string> Ext::ReadList(std::string_view text, char separator) {
  std::vector<std::string> list = Texts::Split(text, separator);
  std::erase_if(list, [](const std::string& piece) { return piece.empty(); });
  return list;
}

std::string Ext::WriteList(const std::vector<std::string>& list, char separator) {
  std::string text;
  for (const std::string& piece : list)
    if (!piece.empty()) text += piece + separator;
  return text;
}

std::string Ext::WriteList(Vec3 place) { return Str(place.x, ',', place.y, ',', place.z); }
