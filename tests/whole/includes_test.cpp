#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "engine/base/root.h"

namespace {
const std::string kList = "docs/developing.md";
using Folders = std::set<std::string>;

std::vector<std::string> linesOf(const std::filesystem::path& path) {
  std::ifstream file(path);
  std::vector<std::string> lines;
  for (std::string line; std::getline(file, line);) lines.push_back(line);
  return lines;
}

// What the sources of each folder may include beside the engine and their own.
std::map<std::string, Folders> readList() {
  std::map<std::string, Folders> list;
  const std::regex row(R"(\| `(\w+)` \| ([a-z, ]+) \|)"), word(R"(\w+)");
  std::smatch parts;
  for (const std::string& line : linesOf(ProjectRoot() + "/" + kList))
    if (std::regex_match(line, parts, row)) {
      const std::string folders = parts[2];
      list[parts[1]] = Folders(std::sregex_token_iterator(folders.begin(), folders.end(), word), {});
    }
  return list;
}
}  // namespace

TEST(Includes, KeepToTheList) {
  std::map<std::string, Folders> allowed = readList(), needed;
  const std::filesystem::path sources = ProjectRoot() + "/src";
  const std::regex include(R"re(\s*#\s*include "(\w+)/.*)re");
  std::smatch parts;
  for (const auto& file : std::filesystem::recursive_directory_iterator(sources)) {
    const std::string name = file.path().lexically_relative(sources), folder = name.substr(0, name.find('/'));
    if (!file.is_regular_file() || name == "main.cpp") continue;  // it starts them all
    int number = 0;
    for (const std::string& line : linesOf(file.path())) {
      ++number;
      if (!std::regex_match(line, parts, include) || parts[1] == folder || parts[1] == "engine") continue;
      needed[folder].insert(parts[1]);
      if (!allowed[folder].contains(parts[1]))
        ADD_FAILURE() << "src/" << name << ":" << number << ": " << folder << " may not include " << parts[1]
                      << ". Expected: engine or one of " << testing::PrintToString(allowed[folder]) << ", as " << kList
                      << " lists.";
    }
  }
  for (const auto& [folder, others] : allowed)
    for (const std::string& other : others)
      if (!needed[folder].contains(other))
        ADD_FAILURE() << kList << ": " << folder << " no longer includes " << other << ". Remove it from that row.";
}
