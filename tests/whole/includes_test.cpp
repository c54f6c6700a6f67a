#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "engine/base/root.h"

namespace {
using Folders = std::set<std::string>;

std::vector<std::string> linesOf(const std::filesystem::path& path) {
  std::ifstream file(path);
  std::vector<std::string> lines;
  for (std::string line; std::getline(file, line);) lines.push_back(line);
  return lines;
}

struct Rules {
  std::vector<std::string> floors;            // the folders of src as README.md lists them, from the ground up
  std::map<std::string, Folders> includedBy;  // the upper ones, as docs/developing.md lists them

  auto FloorOf(const std::string& folder) const { return std::ranges::find(floors, folder); }
};

Rules readRules() {
  Rules rules;
  const std::regex floor(R"(\| `src/(\w+)/` \|.*)"), row(R"(\| `(\w+)` \|([a-z, ]*)\|)"), word(R"(\w+)");
  std::smatch parts;
  for (const std::string& line : linesOf(ProjectRoot() + "/README.md"))
    if (std::regex_match(line, parts, floor)) rules.floors.push_back(parts[1]);
  for (const std::string& line : linesOf(ProjectRoot() + "/docs/developing.md"))
    if (std::regex_match(line, parts, row)) {
      const std::string folders = parts[2];
      rules.includedBy[parts[1]] = Folders(std::sregex_token_iterator(folders.begin(), folders.end(), word), {});
    }
  return rules;
}
}  // namespace

TEST(Includes, GoDownInHeadersAndLeaveTheUpperFloorsAlone) {
  const Rules rules = readRules();
  std::map<std::string, Folders> found;
  const std::filesystem::path sources = ProjectRoot() + "/src";
  const std::regex include(R"re(\s*#\s*include "(\w+)/.*)re");
  std::smatch parts;
  for (const auto& file : std::filesystem::recursive_directory_iterator(sources)) {
    const std::string name = file.path().lexically_relative(sources), folder = name.substr(0, name.find('/'));
    if (!file.is_regular_file() || name == "main.cpp") continue;  // it starts them all
    int number = 0;
    for (const std::string& line : linesOf(file.path())) {
      ++number;
      if (!std::regex_match(line, parts, include) || parts[1] == folder) continue;
      const std::string other = parts[1], place = "src/" + name + ":" + std::to_string(number) + ": ";
      if ((name.ends_with(".h") || folder == "engine") && rules.FloorOf(other) >= rules.FloorOf(folder))
        ADD_FAILURE() << place << "a header of " << folder << " may not include " << other
                      << ". Expected: a folder that README.md lists before " << folder << ", or `class Name;`.";
      const auto row = rules.includedBy.find(other);
      if (row == rules.includedBy.end()) continue;
      found[other].insert(folder);
      if (!row->second.contains(folder))
        ADD_FAILURE() << place << folder << " may not include " << other << ". Expected: only who stands in the row of "
                      << other << " in docs/developing.md does.";
    }
  }
  for (const auto& [folder, others] : rules.includedBy)
    for (const std::string& other : others)
      if (!found[folder].contains(other))
        ADD_FAILURE() << "docs/developing.md: " << other << " no longer includes " << folder
                      << ". Remove it from that row.";
}
