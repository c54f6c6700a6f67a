#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "engine/base/root.h"
#include "engine/objects/class_table.h"

// A message that is spelled wrong reaches nobody and says nothing. So each that the code sends by a name of its own
// must be known to some class, but for the announcements below, which nobody follows yet.
TEST(Messages, SomebodyKnowsWhatIsSent) {
  const std::set<std::string> forWhoeverMayCome = {
      "ApplyRatio",     "ApplyScale",   "BackToNormal",   "CloseOptions", "Fillup",
      "GenerateUID",    "InzSave",      "OnBorn",         "OnPlaying",    "OnQuestCompleted",
      "OpenThisDialog", "RelationDown", "SetTempSetting", "TouchPick",    "UseData"};
  const std::regex sending(R"re(\bSend(Upward|Down)?\(([^;"\n]*\?)?\s*"(\w+)"(\s*:\s*"(\w+)")?)re");
  std::set<std::string> unheard;
  for (const auto& file : std::filesystem::recursive_directory_iterator(ProjectRoot() + "/src")) {
    if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
    std::stringstream text;
    text << std::ifstream(file.path()).rdbuf();
    const std::string code = text.str();
    for (std::sregex_iterator sent(code.begin(), code.end(), sending), end; sent != end; ++sent)
      for (const std::string& name : {(*sent)[3].str(), (*sent)[5].str()})
        if (!name.empty() &&
            std::ranges::none_of(ClassTable::All(), [&](const ClassTable* table) { return table->HasMethod(name); }))
          unheard.insert(name);
  }
  EXPECT_EQ(unheard, forWhoeverMayCome);
}
