#include "characters/status/character_buff_manager.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "engine/drawing/sprite.h"
#include "items/item_test.h"
#include "items/pickups/item_drop.h"
#include "world/interaction/interactive_trigger.h"
#include "world/props/breakables.h"
#include "world/props/finds.h"
#include "world/props/notes_and_shrines.h"
#include "world/props/rocket.h"
#include "world/props/ruin.h"
#include "world/props/tumbleweed.h"

class PropsTest : public ItemTest {
 protected:
  void SetUp() override {
    ItemTest::SetUp();
    write("templates/Pickup.json", R"({ "ItemDrop": {} })");
    write("templates/Weed.json", R"({ "Tumbleweed": {} })");
    TemplateStore::Get().Forget();  // it has looked at the folder before
    Quorvel.itemManager->ItemPrefab = Templates::Load("Pickup");
  }
  static size_t lying() { return Find::All<ItemDrop>().size(); }
  DropItem always(int count) { return {"", item("NAIL"), count, count, 1}; }
};

TEST_F(PropsTest, AChestGivesItsThingsOnce) {
  const Ref<FreeChest> chest = thing<FreeChest>();
  chest->Triiger = chest->object().Add<InteractiveTrigger>();
  chest->Items = {always(2), {"", item("COAL"), 5, 5, 0}};
  chest->OpenChestBox();
  chest->OpenChestBox();
  EXPECT_EQ(lying(), 2u);
  EXPECT_FALSE(chest->Triiger->IsEnabled());
}

TEST_F(PropsTest, AGiftLiesThereOnlyInTheLastMonthAndIsGivenOnce) {
  const Ref<GiftBox> gift = thing<GiftBox>();
  gift->Box = Object::Make("Box", gift->object());
  gift->ItemsCanDrop = {item("COFFEE")};
  for (const auto& [month, given] : {std::pair{10, 0u}, {11, 1u}}) {
    Quorvel.timer->MonthInYear = month;
    gift->show = 1;
    gift->ShowBox();
    gift->Break();
    gift->Break();
    EXPECT_EQ(lying(), given);
    EXPECT_EQ(Quorvel.playerManager->IsEvented("GIFT"), given > 0);
  }
}

TEST_F(PropsTest, ACrateSpillsWhatItHolds) {
  const Ref<BreakableObject> crate = thing<BreakableObject>();
  crate->ItemDrops = {always(2), {}};
  crate->Dead();
  EXPECT_EQ(lying(), 2u);
}

TEST_F(PropsTest, AThicketStandsAgainWhenItsTimeIsOver) {
  struct Case {
    const char* saved;
    int64_t now;
    bool permanent, stands;
  };
  for (const Case& c : {Case{"0,500", 599, false, false},
                        {"0,500", 600, false, true},
                        {"0,500", 600, true, false},
                        {"", 0, false, true},
                        {"0,9223372036854775807", 600, false, false}}) {
    const Ref<ObjectSeal> thicket = thing<ObjectSeal>();
    thicket->Part = {thicket->object().Add<Sprite>()};
    thicket->RebornTime = 100;
    thicket->PermanentDestory = c.permanent;
    Quorvel.timer->GameTime = c.now;
    thicket->ApplyData(c.saved);
    EXPECT_EQ(thicket->IsAlive, c.stands) << c.saved << " at " << c.now;
    EXPECT_EQ(thicket->Part[0]->IsEnabled(), c.stands);
  }
}

TEST_F(PropsTest, ASaveDoesNotBendAThicketForGood) {
  const Ref<ObjectSeal> thicket = thing<ObjectSeal>();
  const Ref<Object> leaves = Object::Make("Leaves", thicket->object());
  thicket->Part = {leaves->Add<Sprite>()};
  thicket->AnimationTouched = true;
  frames(8);
  thicket->TouchedMoveing();
  ASSERT_GT(std::abs(leaves->LocalRotation()), 0.5f);
  thicket->PrepareData();
  frames(120);
  EXPECT_NEAR(leaves->LocalRotation(), 0, 0.01f);
}

TEST_F(PropsTest, OnlyADonationThatIsPaidCounts) {
  const Ref<DonateBox> box = thing<DonateBox>();
  box->Select();
  EXPECT_FALSE(Quorvel.HasScoreKey("donate"));
  bag->Money = 20;
  const float before = player->Happyness;
  box->Select();
  ASSERT_TRUE(Quorvel.HasScoreKey("donate"));
  EXPECT_EQ(bag->Money + Quorvel.Scores.back().Score, 20);
  EXPECT_GT(player->Happyness, before);
}

TEST_F(PropsTest, ABrokenShrineStaysAway) {
  const Ref<Shrine> first = thing<Shrine>();
  EXPECT_TRUE(first->object().IsShown());
  first->HealthPoint = 0;
  first->ApplyOnSaveGame();
  EXPECT_FALSE(thing<Shrine>()->object().IsShown());
}

TEST_F(PropsTest, ARuinPrefersWhatThePlayerLacksAndNeverHangs) {
  manager(Quorvel.gameData)->Buffs = root_->Add<CharacterBuffManager>();
  Quorvel.gameData->Buffs->Buffeds = {{.Duration = 60, .Type = BuffType::MoveSpeed}};
  const Ref<Ruin> ruin = thing<Ruin>();
  ruin->OnStart();
  ruin->PickType = {{RuinType::MoveSpeed, 1, 1, {}}};
  ruin->OnStart();
  EXPECT_EQ(ruin->TypeOfRuin.Type, RuinType::MoveSpeed);
  ruin->PickType.push_back({RuinType::Defend, 1, 1, {}});
  for (int i = 0; i < 20; ++i) {
    ruin->OnStart();
    EXPECT_EQ(ruin->TypeOfRuin.Type, RuinType::Defend);
  }
}

TEST_F(PropsTest, TumbleweedsThatAreGoneMakeRoom) {
  const Ref<TumbleSpawner> wind = thing<TumbleSpawner>();
  wind->Tumble = Templates::Load("Weed");
  wind->SpawnMax = 2;
  frames(300);
  ASSERT_EQ(Find::All<Tumbleweed>().size(), 2u);
  for (const Ref<Tumbleweed>& weed : Find::All<Tumbleweed>()) weed->object().SetPosition(Vec2{301, 0});
  frames(3);
  ASSERT_TRUE(Find::All<Tumbleweed>().size() < 2);
  frames(300);
  EXPECT_EQ(Find::All<Tumbleweed>().size(), 2u);
}

TEST_F(PropsTest, ARocketFliesTheWayItPoints) {
  const Ref<BangFire> frame = thing<BangFire>();
  frame->RocketObj = thing<Rocket>();
  frame->RocketObj->object().SetRotation(-90);
  frame->Launch();
  frames(120);
  EXPECT_NEAR(frame->RocketObj->object().Position().y, 6, 0.1f);
  frames(500);
  EXPECT_FALSE(frame->RocketObj);
}
