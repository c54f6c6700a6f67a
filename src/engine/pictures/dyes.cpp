#include "engine/pictures/dyes.h"

#include <algorithm>
#include <fstream>
#include <sstream>

static std::vector<std::string> Pieces(std::string_view text, char at) {
  std::vector<std::string> pieces;
  std::stringstream in{std::string(text)};
  for (std::string piece; std::getline(in, piece, at);) pieces.push_back(piece);
  return pieces;
}

static std::string joined(const std::string& plain, const std::string& dye) {
  size_t name = plain.rfind('/') + 1;
  return dye.empty() ? plain : plain.substr(0, name) + dye + "/" + plain.substr(name);
}

Dyes::Dyes(const std::string& folder) : folder_(folder) {
  std::ifstream colours(folder + "/dyes.txt");
  for (std::string line; std::getline(colours, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::vector<std::string> words = Pieces(line, ' ');
    if (words.size() > 2) rows_[words[0]][words[1]] = {words.begin() + 2, words.end()};
  }
  std::ifstream list(folder + "/dyed.txt");
  for (std::string line; std::getline(list, line);) {
    if (line.empty() || line[0] == '#') continue;
    Parts parts = Split(line);
    dyesOf_[parts.plain].push_back({parts.dye, coloursOf(parts.dye)});
    listed_.push_back(line);
  }
}

std::vector<std::pair<std::string, std::string>> Dyes::coloursOf(const std::string& dye) {
  std::vector<std::pair<std::string, std::string>> colours;
  for (const std::string& one : Pieces(dye, '+')) {
    size_t dash = std::min(one.find('-'), one.size() - 1);
    colours.emplace_back(one.substr(0, dash), one.substr(dash + 1));
  }
  return colours;
}

Dyes::Parts Dyes::Split(std::string_view path) {
  size_t name = path.rfind('/');
  size_t start = name == path.npos || name == 0 ? path.npos : path.rfind('/', name - 1);
  if (start == path.npos || path.substr(start, name - start).find('-') == path.npos) return {std::string(path), ""};
  std::string plain(path.substr(0, start + 1));
  return {plain.append(path.substr(name + 1)), std::string(path.substr(start + 1, name - start - 1))};
}

const std::vector<std::string>* Dyes::row(const std::string& group, const std::string& name) const {
  auto rows = rows_.find(group);
  if (rows == rows_.end()) return nullptr;
  auto found = rows->second.find(name);
  return found == rows->second.end() ? nullptr : &found->second;
}

static std::string upper(std::string text) {
  for (char& c : text) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
  return text;
}

std::string Dyes::Apply(std::string svg, std::string_view dye, std::string& mistake) const {
  std::map<std::string, const std::string*> swaps;
  for (const auto& [group, colour] : coloursOf(std::string(dye))) {
    const auto *from = row(group, "_"), *to = row(group, colour);
    if (!from || !to) mistake = "there is no dye \"" + group + "-" + colour + "\"";
    for (size_t i = 0; from && to && i < std::min(from->size(), to->size()); ++i) swaps[(*from)[i]] = &(*to)[i];
  }
  for (size_t at = svg.find('#'); at != svg.npos; at = svg.find('#', at + 1))
    if (auto swap = swaps.find(upper(svg.substr(at, 7))); swap != swaps.end()) svg.replace(at, 7, *swap->second);
  return svg;
}

std::string Dyes::Path(const std::string& plain, const Wishes& wishes) const {
  auto found = dyesOf_.find(plain);
  if (found == dyesOf_.end()) return plain;
  const Dyeing* best = nullptr;
  for (const Dyeing& dyeing : found->second) {
    bool fits = std::ranges::all_of(dyeing.colours, [&](const auto& one) {
      auto wish = wishes.find(one.first);
      return wish != wishes.end() && wish->second == one.second;
    });
    if (fits && (!best || dyeing.colours.size() > best->colours.size())) best = &dyeing;
  }
  return best ? joined(plain, best->name) : plain;
}

std::string Dyes::RightPath(const std::string& plain, const Wishes& wishes) const {
  std::stringstream text;
  text << std::ifstream(folder_ + "/" + plain + ".svg").rdbuf();
  std::string svg = upper(text.str()), dye;
  for (const auto& [group, colour] : wishes) {
    const auto *own = row(group, "_"), *wanted = row(group, colour);
    if (!own || !wanted || *own == *wanted) continue;
    bool occurs = std::ranges::any_of(*own, [&](const std::string& c) { return svg.find(c) != svg.npos; });
    if (occurs) dye += (dye.empty() ? "" : "+") + group + "-" + colour;
  }
  return joined(plain, dye);
}
