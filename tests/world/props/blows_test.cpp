#include "world/interaction/interactive_trigger.h"
#include "world/props/finds.h"
#include "world/props/notes_and_shrines.h"
#include "world/yard_test.h"

// What stands about answers to blows as the game's own data has it.
class BlowsTest : public YardTest {
 protected:
  static Ref<Object> beside(const std::string& path) {
    return Object::Copy(Templates::Load(path), player().object().Position() + Vec3(1, 0));
  }
};

TEST_F(BlowsTest, AGiftBoxOpensAndAShrineWobbles) {
  const Ref<GiftBox> gift = beside("World/GiftBox")->Get<GiftBox>();
  frames(70);
  gift->Box->Show();
  frames(2);
  use("AXE");
  EXPECT_FALSE(gift->Box->IsShown());
  EXPECT_TRUE(Quorvel.playerManager->IsEvented("GIFT"));

  const Ref<Object> shrine = beside("World/Shrine");
  frames(2);
  const Ref<Shrine> wounded = shrine->Get<Shrine>();
  use("AXE");
  EXPECT_EQ(wounded->HealthPoint, 100) << "by who fells a tree beside it";
  use("HAMMER");
  EXPECT_NE(shrine->Scale().x, 1);
  EXPECT_EQ(wounded->HealthPoint, 99);
  wounded->HealthPoint = 1;
  use("HAMMER");
  EXPECT_FALSE(wounded);
  EXPECT_FALSE(beside("World/Shrine")->IsShown());  // they share what the save keeps
}

TEST_F(BlowsTest, ACarcassCanBeCutUp) {
  const Ref<Object> boar = beside("Remains/WILD");
  frames(60);
  boar->GetBelow<InteractiveTrigger>()->DoActive(player().object());
  frames(180);
  EXPECT_GT(owned("MEAT"), 0);
}
