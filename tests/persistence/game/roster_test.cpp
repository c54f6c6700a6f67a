#include "core/store/save_tool.h"
#include "game_test.h"
#include "persistence/game/character_manager.h"

class RosterTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    roster = manager(Quorvel.character);
    frames(1);
  }
  std::string add(const std::string& name) {
    roster->Create({}, name, 0);
    return roster->GetPlayers().back().UID;
  }
  std::vector<std::string> names() {
    std::vector<std::string> names;
    for (const CharacterSet& player : roster->GetPlayers()) names.push_back(player.NAME);
    return names;
  }
  Ref<CharacterManager> roster;
};

TEST_F(RosterTest, ListsWhoLivesAndChoosesTheNewOne) {
  add("Anong");
  std::string boon = add("Boon");
  SaveTool::SetString("CHAR", SaveTool::GetString("CHAR") + ",");
  SaveTool::SetString("PERMADEATH", boon + ",");
  add("Chai");
  EXPECT_EQ(names(), (std::vector<std::string>{"Anong", "Chai"}));
  EXPECT_EQ(SaveTool::GetInt("CHARINDEX"), 1);
  EXPECT_EQ(SaveTool::GetInt(boon + "_STR"), 2);
}

TEST_F(RosterTest, RemovesACharacterWithAllItsKeys) {
  std::string anong = add("Anong"), boon = add("Boon");
  SaveTool::SetString("LastSceneEntered" + boon, "home");
  SaveTool::SetString("FollowerNPC_" + anong, "COW");
  EXPECT_TRUE(roster->Remove(roster->GetPlayers()[1]));
  EXPECT_EQ(names(), (std::vector<std::string>{"Anong"}));
  EXPECT_NE(Quorvel.SaveID, "") << "by a new one other devices learn of it";
  frames(90);
  for (const std::string& key : SaveTool::GetKeys())
    EXPECT_TRUE(key == "REMOVEDCHAR" || key.find(boon) == key.npos) << key;
  EXPECT_TRUE(SaveTool::HasKey("FollowerNPC_" + anong));

  roster->RemovePlayer(anong);
  EXPECT_EQ(SaveTool::GetString("CHAR").find_first_not_of(','), std::string::npos);
  EXPECT_NE(SaveTool::GetString("CHAR"), "") << "a list that is there: the cleanup may trust it";
  EXPECT_FALSE(roster->RemovePlayer("nobody"));
}

TEST_F(RosterTest, FinishesRemovalsThatWereCutShort) {
  std::string anong = add("Anong");
  SaveTool::SetString("REMOVEDCHAR", anong + ",");
  roster->SetEnabled(false);
  roster->SetEnabled(true);
  frames(2);
  EXPECT_FALSE(SaveTool::HasKey(anong + "_APPEAR"));
}

TEST_F(RosterTest, TheDeadStayOnTheListButAreNotShown) {
  std::string anong = add("Anong"), boon = add("Boon");
  roster->PermaDeath(anong);
  roster->PermaDeath(anong);
  frames(2);
  EXPECT_EQ(SaveTool::GetString("PERMADEATH"), anong + ",");
  EXPECT_NE(SaveTool::GetString("CHAR").find(anong), std::string::npos);
  EXPECT_EQ(names(), (std::vector<std::string>{"Boon"}));
  EXPECT_EQ(SaveTool::GetInt("CHARINDEX"), 0);
}
