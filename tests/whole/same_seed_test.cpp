#include <cstdlib>

#include "engine/base/root.h"
#include "engine/storage/save_store.h"
#include "engine/world_test.h"

using SameSeedTest = WorldTest;

// Plays a written walk with the game's own program, and tells all that its save then holds. Save and pictures stay in the
// folder.
static std::string played(const std::string& walk, const std::string& folder) {
  const std::string root = '"' + ProjectRoot() + '"';
  const std::string play = "mkdir " + folder + " && cd " + folder + " && " + root +
                           "/build/game/quorvel --seed 3 --date '2026-04-13 18:30' --replay " + root + "/tests/walks/" +
                           walk + " --save " + folder + " >" + folder + ".log 2>&1";
  EXPECT_EQ(std::system(play.c_str()), 0) << Storage::ReadFile(folder + ".log").value_or(play);
  Storage::SetFolder(folder);
  SaveStore save;
  EXPECT_EQ(save.Open(Storage::Folder() + "SaveFile", Storage::OwnSecret("save", 32)), SaveStore::State::Good);
  return save.Export();
}

TEST_F(SameSeedTest, AWalkPlayedTwiceEndsInTheSameSave) {
  const std::string first = played("fight.walk", (folder_ / "first").string());
  EXPECT_GT(first.size(), 1000u);
  EXPECT_EQ(first, played("fight.walk", (folder_ / "second").string()));
}
