#include "npcs/ai/animal_diger.h"

#include "outing_test.h"
#include "world/farming/holes.h"

using AnimalDigerTest = OutingTest;

TEST_F(AnimalDigerTest, TheBuffaloPloughsUnderItsRiderWhoOutlivesIt) {
  travel("home", "home_wood");
  standAt(57);
  player().Inventory->SpawnNPC(Templates::Load("NPCS/BUFFALO"), 1, groundAt(50), true);  // another, which follows
  const Ref<NPCCharacter> buffalo = put("NPCS/BUFFALO", 57);
  const Ref<AnimalDiger> plough = buffalo->Get<AnimalDiger>();
  player().MoveSpeedBuff = 3;  // somebody else's
  seconds(0.5f);
  EXPECT_EQ(player().MoveSpeedBuff, 3);

  plough->Carry();
  seconds(0.3f);
  plough->DigingRun();
  const float from = xOf(*buffalo);
  seconds(4);
  EXPECT_TRUE(plough->IsDiging);
  EXPECT_GT(std::abs(xOf(*buffalo) - from), 4);
  EXPECT_NEAR(xOf(player()), xOf(*buffalo), 0.5f);
  const size_t holes = Find::All<PlantHole>().size();
  EXPECT_GE(holes, 4u);

  buffalo->object().Destroy();
  seconds(2);
  ASSERT_TRUE(Quorvel.Player());
  EXPECT_TRUE(player().IsGround);
  EXPECT_EQ(player().MoveSpeedBuff, 0);
  const size_t left = Find::All<PlantHole>().size();
  travel("myhouse", "myhouse_home");
  travel("home", "home_wood");
  EXPECT_EQ(Find::All<PlantHole>().size(), left);
}
