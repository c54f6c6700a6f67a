#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Drawings in other colours, as picture.h tells: "people/wear/shirt-teal/tee". data/pictures/dyes.json holds the
// colours.
namespace Dyes {
// The drawing without its dye, and the dye ("shirt-teal"), empty for most.
struct Parts {
  std::string plain, dye;
};
Parts Split(std::string_view path);
// The text of a drawing with its colours swapped.
std::string Apply(std::string svg, std::string_view dye);
// The path under which a drawing is found in these colours (group and colour); the groups that don't occur in it are
// left out.
std::string Path(const std::string& plain, const std::map<std::string, std::string>& colours);
// What data/pictures/dyed.txt names: the dyed drawings that belong on the sheets.
const std::vector<std::string>& Listed();
}  // namespace Dyes
