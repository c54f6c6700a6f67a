#include "engine/drawing/dyes.h"

#include <algorithm>
#include <fstream>
#include <set>
#include <sstream>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/objects/data_files.h"
#include "engine/objects/record_file.h"

using Row = std::vector<std::string>;

// By group and name; the name "_" is what the drawings are made in.
static const std::map<std::string, std::map<std::string, Row>>& Table() {
  static const auto table = [] {
    std::map<std::string, std::map<std::string, Row>> read;
    ReadRecord("pictures/dyes.json", read);
    return read;
  }();
  return table;
}

static const Row* Find(const std::string& group, const std::string& name) {
  auto found = Table().find(group);
  if (found == Table().end()) return nullptr;
  auto colors = found->second.find(name);
  return colors == found->second.end() ? nullptr : &colors->second;
}

static bool IsDye(std::string_view folder) {
  size_t dash = folder.find('-');
  return dash != folder.npos && Table().contains(std::string(folder.substr(0, dash)));
}

Dyes::Parts Dyes::Split(std::string_view path) {
  size_t name = path.rfind('/');
  size_t folder = name == path.npos || name == 0 ? path.npos : path.rfind('/', name - 1);
  size_t start = folder == path.npos ? 0 : folder + 1;
  if (name == path.npos || !IsDye(path.substr(start, name - start))) return {std::string(path), ""};
  return {Str(path.substr(0, start), path.substr(name + 1)), std::string(path.substr(start, name - start))};
}

std::string Dyes::Apply(std::string svg, std::string_view dye) {
  std::unordered_map<std::string, const std::string*> swaps;
  for (const std::string& one : Texts::Split(dye, '+')) {
    size_t dash = one.find('-');
    if (dash == one.npos) continue;
    const Row *from = Find(one.substr(0, dash), "_"), *to = Find(one.substr(0, dash), one.substr(dash + 1));
    if (!from || !to) {
      Log::Error("There is no dye \"", one, "\"");
      continue;
    }
    for (size_t i = 0; i < from->size() && i < to->size(); ++i) swaps[(*from)[i]] = &(*to)[i];
  }
  for (size_t at = svg.find('#'); at != svg.npos; at = svg.find('#', at + 1))
    if (auto swap = swaps.find(Texts::Upper(svg.substr(at, 7))); swap != swaps.end()) svg.replace(at, 7, *swap->second);
  return svg;
}

const std::vector<std::string>& Dyes::Listed() {
  static const std::vector<std::string> listed = [] {
    std::vector<std::string> lines;
    std::ifstream in(DataFiles::Path("pictures/dyed.txt"));
    for (std::string line; std::getline(in, line);)
      if (!line.empty() && line[0] != '#') lines.push_back(line);
    return lines;
  }();
  return listed;
}

// Which groups of colours occur in a drawing.
static const std::vector<std::string>& GroupsIn(const std::string& plain) {
  static std::unordered_map<std::string, std::vector<std::string>> known;
  auto [entry, isNew] = known.try_emplace(plain);
  if (!isNew) return entry->second;
  std::ifstream in(DataFiles::Path("pictures/" + plain + ".svg"));
  std::stringstream text;
  text << in.rdbuf();
  std::string svg = Texts::Upper(text.str());
  for (const auto& [group, rows] : Table()) {
    const Row& own = rows.at("_");
    if (std::any_of(own.begin(), own.end(), [&](const std::string& c) { return Texts::Contains(svg, c); }))
      entry->second.push_back(group);
  }
  return entry->second;
}

std::string Dyes::Path(const std::string& plain, const std::map<std::string, std::string>& colours) {
  std::string dye;
  for (const std::string& group : GroupsIn(plain)) {
    auto chosen = colours.find(group);
    if (chosen == colours.end()) continue;
    const Row *own = Find(group, "_"), *wanted = Find(group, chosen->second);
    if (!wanted) Log::Error("There is no dye \"", group, "-", chosen->second, "\"");
    if (wanted && *wanted != *own) dye += (dye.empty() ? "" : "+") + group + "-" + chosen->second;
  }
  size_t name = plain.rfind('/') + 1;
  return dye.empty() ? plain : Str(plain.substr(0, name), dye, "/", plain.substr(name));
}
