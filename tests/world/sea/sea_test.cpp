#include "core/store/save_tool.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/pickups/item_drop.h"
#include "outing_test.h"
#include "skills/skill_manager.h"
#include "world/sea/boat.h"
#include "world/sea/pirate_ship.h"
#include "world/sea/wave_battle.h"

class SeaTest : public OutingTest {
 protected:
  static void sailTo(const std::string& place) {
    travel("raft", "dock_raft");
    player().HealthPoint = player().HealthPointMax;
    Quorvel.playerManager->Teleport(place, 0, "raft_" + place);
    within(60, [] { return !Quorvel.playerManager->IsTravelling(); });
    within(6, [] {
      if (Quorvel.Player()) player().Immortal = true;
      return false;
    });
  }
  static int clearDeck() {
    const std::vector<Ref<Object>> enemies = Find::Tagged("Enemy");
    for (const Ref<Object>& enemy : enemies) {
      enemy->Send("IsWontDrop");
      kill(*enemy->Get<NPCCharacter>());
    }
    return static_cast<int>(enemies.size());
  }
};

TEST_F(SeaTest, TheBoatIsPaidForOnceAndThenTheRaftIsThere) {
  travel("dock", "market_dock");
  EXPECT_FALSE(Find::Named("Raft at the jetty"));
  Find::First<BuildBoat>()->Build();
  const Ref<GUIBuildBoat> window = Quorvel.HUD->BuilderBoat;
  window->Building();
  EXPECT_FALSE(Quorvel.playerManager->IsEvented("BUILDBOAT"));

  for (const ItemFree& need : window->itemsNeed) player().Inventory->AddItemByItemData(need.Item, need.Count * 2);
  window->Building();
  window->Building();
  seconds(0.1f);
  EXPECT_EQ(player().Inventory->GetItemNumber("METAL"), 30);
  EXPECT_TRUE(Find::Named("Raft at the jetty"));

  SkillManager::OfGame()->ResetAllSkill();  // as the menu does
  travel("raft", "dock_raft");
  const Ref<RaftController> helm = Find::First<RaftController>();
  EXPECT_FALSE(std::ranges::count(helm->Warps, helm->SpecialWarps[0].Map, &WarpStructure::Map)) << "a captain's way";
  const size_t journeys = helm->Warps.size();
  Quorvel.playerManager->ReachedMap("island");
  seconds(0.1f);
  EXPECT_EQ(Find::First<RaftController>()->Warps.size(), journeys + 1);
  travel("dock", "dock_raft");
  EXPECT_FALSE(Find::First<BuildBoat>());
}

TEST_F(SeaTest, WhoWasLeftOnDeckIsMetThereAgainAndNotOverboard) {
  std::string crew;
  for (int i = 0; i < 30; ++i) crew += "PIRATE,";
  SaveTool::SetString(Quorvel.PlayerUID() + "_PIRATESPAWNSLEFT", crew);
  sailTo("pirate");
  for (const Ref<Object>& pirate : Find::Tagged("Enemy")) EXPECT_GT(pirate->Position().y, -1) << pirate->Position().x;
}

TEST_F(SeaTest, TheRaidGoesOnWhereItWasLeftAndHappensOnce) {
  sailTo("pirate");
  ASSERT_TRUE(within(30, [] { return Find::First<PirateShip>()->SpawnCounter == 7; }));
  int beaten = clearDeck();
  put("NPCS/PIRATE", 20);  // as for an errand: it brings its own each time
  seconds(7);
  sailTo("pirate");
  const Ref<PirateShip> ship = Find::First<PirateShip>();
  EXPECT_FALSE(ship->OnBoatDoor->IsShown());
  for (int i = 0; i < 60 && !ship->OnBoatDoor->IsShown(); ++i) {
    beaten += clearDeck();
    seconds(1);
  }
  EXPECT_EQ(beaten, 10);
  sailTo("pirate");
  EXPECT_EQ(clearDeck(), 0);
  EXPECT_TRUE(Find::First<PirateShip>()->OnBoatDoor->IsShown());
}

TEST_F(SeaTest, TenWavesGiveTheirPrizesOnceAndTheCaptainComesAfterThem) {
  auto fightUntil = [](int level) {
    for (int i = 0; i < 100 && Find::First<SpawnerWave>()->Level < level; ++i) {
      seconds(0.5f);
      clearDeck();
      if (Find::First<SpawnerWave>()->Level < level) seconds(3);
    }
  };
  auto prizes = [] {
    return std::ranges::count_if(Find::All<ItemDrop>(), [](auto drop) { return drop->Item->ItemKey == "DEVYJONE"; }) +
           player().Inventory->GetItemNumber("DEVYJONE");
  };
  sailTo("ghostship");
  EXPECT_EQ(allOf("GHOSTSAIL").size(), 4u);
  fightUntil(3);
  sailTo("ghostship");
  EXPECT_EQ(Find::First<SpawnerWave>()->Level, 3);
  EXPECT_EQ(allOf("GHOSTSAIL").size(), 19u);
  EXPECT_FALSE(Find::Named("Helm"));
  clearDeck();
  seconds(1);
  sailTo("ghostship");
  EXPECT_EQ(Find::First<SpawnerWave>()->Level, 4);

  fightUntil(11);
  EXPECT_TRUE(Quorvel.playerManager->IsEvented("COMPLETEDSHIP"));
  EXPECT_EQ(prizes(), 1);
  EXPECT_TRUE(within(10, [] { return !allOf("GHOSTCAP").empty(); }));
  sailTo("ghostship");
  EXPECT_TRUE(within(10, [] { return !allOf("GHOSTCAP").empty(); }));
  EXPECT_TRUE(allOf("GHOSTSAIL").empty());
  EXPECT_TRUE(Find::Named("Helm"));
  EXPECT_EQ(prizes(), 1);
}
