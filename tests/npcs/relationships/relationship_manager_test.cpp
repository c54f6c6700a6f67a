#include "npcs/relationships/relationship_manager.h"

#include "game_test.h"
#include "npcs/character/npc_character.h"

class RelationshipTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    manager(Quorvel.relationshipManager);
  }
  std::string after(const std::string& saved, const std::string& key, float exp) {
    Quorvel.relationshipManager->LoadRelationShip(saved);
    const Ref<NPCCharacter> npc = thing<NPCCharacter>();
    npc->NPCKey = key;
    Quorvel.relationshipManager->AddRelationShip(npc, exp, false);
    return Quorvel.relationshipManager->GetRelationshipData();
  }
};

TEST_F(RelationshipTest, ExperienceMovesTheLevel) {
  const struct {
    const char *what, *before, *key;
    float exp;
    const char* after;
  } cases[] = {
      {"a stranger has no maximum yet", "", "FAT", 10, "FAT,1,10,10,0,0&"},
      {"the next change lifts him", "FAT,1,10,10,0,0&", "FAT", 1, "FAT,2,1,20,4,0&"},
      {"a loss costs one level", "FAT,3,5,30,4,0&", "FAT", -25, "FAT,2,0,20,4,0&"},
      {"but not the first", "FAT,1,2,10,4,0&", "FAT", -5, "FAT,1,0,10,4,0&"},
      {"one large gain passes the maximum", "FAT,3,0,30,4,0&", "FAT", 100, "FAT,5,30,50,4,0&"},
      {"at the maximum nothing changes", "FAT,4,0,40,4,0&", "FAT", -5, "FAT,4,0,40,4,0&"},
      {"a bride goes further", "JAY,4,0,40,4,0&", "JAY", 40, "JAY,5,0,50,6,0&"},
      {"the dog is a pet", "", "POKE", 1, "POKE,1,1,10,0,1&"},
      {"the colonel is one man", "GEN,2,0,20,4,0&", "GENB", 3, "GEN,2,3,20,4,0&"},
      {"so is Dan", "SUNDAN,2,0,20,4&SUNDANM,3,0,30,4,0&", "SUNDANM", 1, "SUNDANM,2,1,20,4,0&"},
      {"no numbers", "FAT,x,inf,nan&&", "FAT", 0, "FAT,1,0,10,4,0&"},
  };
  for (const auto& c : cases) EXPECT_EQ(after(c.before, c.key, c.exp), c.after) << c.what;
}

TEST_F(RelationshipTest, ForgedExperienceEnds) {
  after("FAT,1,3e38,0,4,0&BOY,-2147483648,-1,0,4,0&", "FAT", 1);
  EXPECT_GT(Quorvel.relationshipManager->GetRelationLevel("FAT"), 4);
  EXPECT_EQ(Quorvel.relationshipManager->GetRelationLevel("BOY"), 1);
  EXPECT_EQ(Quorvel.relationshipManager->GetRelationLevel("NOBODY"), -1);
}
