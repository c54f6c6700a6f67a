#include <cstdlib>
#include <functional>
#include <random>

#include "core/game_data.h"
#include "core/travel/level_config.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/item_manager.h"
#include "items/pickups/item_drop.h"
#include "items/screens/gui_item.h"
#include "persistence/game/belongings.h"
#include "quests/log/npc_quest_list.h"
#include "quests/quest_test.h"
#include "world/building/gui_upgrade.h"
#include "world/building/upgrades.h"

// A piece of life is played, and every state that the save file passes through is kept. The game is then started from
// them, as after a kill at that moment. It must hold just what it held before or after one of the last deeds: nothing
// in between, and nothing from long ago. The pauses between the deeds go by --gtest_random_seed; KILLS=100 tries so
// many of the files.
class KillsTest : public QuestTest {
 protected:
  static constexpr double kMostLost = 3.5;  // seconds

  void SetUp() override {
    QuestTest::SetUp();
    bag().AddMoney(2000000);
    travel("home");  // only a journey tells the save where the character is
    standAt(kField);
  }

  // Notes what the character has once the deed shows, and waits a little or long before the next.
  void deed(const std::string& name, const std::function<void()>& act) {
    SCOPED_TRACE(name);
    if (states_.empty()) begin();
    act();
    watch(20, [&] { return hasArrived() && Belongings::Now() != states_.back().belongings; });
    watch(0.1f);
    ASSERT_NE(Belongings::Now(), states_.back().belongings);
    states_.push_back({name, Belongings::Now(), Clock::RealNow()});
    watch(pauses_() % 4 == 0 ? 4 : 0.1f * static_cast<float>(pauses_() % 8));
  }
  void go(const std::string& scene, const std::string& door) {
    Quorvel.playerManager->Teleport(scene, 0, door);
    watch(20, [&] { return Scenes::Current() == scene && hasArrived(); });
    player().Immortal = true;
    for (const Ref<Object>& beast : Find::Tagged("Enemy")) beast->Destroy();
    states_.push_back({"in " + scene, Belongings::Now(), Clock::RealNow()});
  }
  void watch(float seconds, const std::function<bool()>& until = {}) {
    for (; seconds > 0 && !(until && until()); seconds -= Clock::kFrame) {
      frames(1);
      if (SaveTool::IsHeld() || std::exchange(changes_, SaveTool::Changes()) == SaveTool::Changes()) continue;
      if (!files_.empty()) files_.back().until = Clock::RealNow();
      files_.push_back({SaveTool::GetSaveData(), states_.size() - 1});
    }
  }

  void killAtSomeMoments() {
    watch(4);
    files_.back().until = Clock::RealNow();
    const size_t wanted = std::getenv("KILLS") ? std::stoul(std::getenv("KILLS")) : 4;
    std::vector<File> sample;
    std::ranges::sample(files_, std::back_inserter(sample), wanted, pauses_);
    RecordProperty("kills", static_cast<int>(sample.size()));
    for (const File& file : sample) {
      startFrom(file.text);
      expectOneOfTheLastStates(file);
    }
  }

  static CraftOffer offerOf(CrafterSystem& station, const std::string& key) {
    station.PreInventory = bag();
    for (const CraftOffer& offer : station.GetCraftAble())
      if (offer->Recipe->ItemKey == key) return offer;
    return nullptr;
  }
  static void collect(CrafterSystem& station, const std::string& key) {
    station.MyCrafts.at(0)->Complete();
    station.GetComplated(offerOf(station, key));
  }
  static Ref<Object> somebody(const std::string& key) { return NPCManager::FindSceneNPCByNPCKey(key)->object(); }
  static CharacterInventory& shop(const std::string& key) { return *somebody(key)->Get<CharacterInventory>(); }
  static Bike& bike() { return *Find::All<Bike>().back(); }  // an old one to try stands there before

  static bool hasArrived() { return !Quorvel.playerManager->IsTravelling() && Quorvel.playerManager->CanSaveAtOnce(); }
  void startFrom(const std::string& file) {
    const std::string uid = Quorvel.PlayerUID();
    GameTest::TearDown();
    GameTest::SetUp();
    ASSERT_TRUE(SaveTool::ApplySaveData(file));
    game_ = openGame();
    Scenes::Load("menu");
    frames(5);
    Quorvel.character->SelectPlayer(uid);
    Quorvel.playerManager->EnterGame();
    Quorvel.IsPlaying = true;
    for (int i = 0; i < 2000 && !hasArrived(); ++i) frames(1);
    frames(5);
  }

 private:
  struct State {
    std::string deed, belongings;
    double since;
  };
  struct File {
    std::string text;
    size_t state;      // the last that was noted when it was written
    double until = 0;  // then the next took its place
  };

  void begin() {
    frames(250);
    states_.push_back({"the beginning", Belongings::Now(), Clock::RealNow()});
  }

  void expectOneOfTheLastStates(const File& file) {
    const std::string found = Belongings::Now();
    std::string allowed;
    for (size_t i = 0; i < std::min(file.state + 2, states_.size()); ++i) {
      if (i + 1 < states_.size() && states_[i + 1].since + kMostLost < file.until) continue;
      if (states_[i].belongings == found) return;
      allowed += Str("\nafter ", states_[i].deed, ": ", states_[i].belongings);
    }
    ADD_FAILURE() << "killed in " << Scenes::Current() << ", it has: " << found << allowed;
  }

  std::mt19937 pauses_{static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
  std::vector<State> states_;
  std::vector<File> files_;
  uint64_t changes_ = 0;
};

TEST_F(KillsTest, WhileCrafting) {
  game_->Send("Grant", "WOOD:30,STONE:20,EGG:3,OILCUP:3,METAL:9,COAL:9,KNIFT,GIFTBOX");
  auto hands = []() -> CrafterSystem& { return *player().Crafter; };
  auto fire = []() -> CrafterSystem& { return *placed<CrafterSystem>("CAMPFIRE"); };
  auto smith = []() -> CharacterRepair& { return *Find::First<CharacterRepair>(); };
  deed("ordering", [&] { hands().Craft(offerOf(hands(), "CAMPFIRE"), 2); });
  deed("cancelling", [&] { hands().CancelQue(0); });
  deed("ordering again", [&] { hands().Craft(offerOf(hands(), "CAMPFIRE"), 1); });
  deed("opening a gift", [&] { bag().OpenGift(bag().GetCollector("GIFTBOX")); });
  deed("collecting", [&] { collect(hands(), "CAMPFIRE"); });
  deed("making a fire", [&] { use("CAMPFIRE"); });
  deed("cooking", [&] { fire().Craft(offerOf(fire(), "FRIEDEGG"), 2); });
  deed("taking up the fire", [&] { placed("CAMPFIRE")->Removeit(); });
  go("market", "village_market");
  deed("handing in", [&] {
    bag().InventoryPeer = smith().object();
    bag().MoveItem(bag().GetCollector("AXE"));
  });
  deed("having it mended", [&] { smith().Craft(offerOf(smith(), "AXE"), 1); });
  deed("forging", [&] { Quorvel.gameData->UpgradeItem(bag().GetCollector("KNIFT"), 2, 100, {}); });
  deed("fetching it", [&] { collect(smith(), "AXE"); });
  killAtSomeMoments();
}

TEST_F(KillsTest, WhileBuilding) {
  game_->Send("Grant", "CHICKFARM,CHEST,WOOD2:15,STONE:7,SMALLTRAP");
  auto site = [] { return placed<ConstructionObject>("CHICKFARM"); };
  deed("staking out", [&] { use("CHICKFARM"); });
  deed("bringing too little", [&] { site()->BuildProcess(); });
  deed("getting more", [&] { game_->Send("Grant", "WOOD2:65,NAIL:130,CLOTH:24,METAL:20"); });
  for (const char* step : {"the boards", "the nails", "the cloth"}) deed(step, [&] { site()->BuildProcess(); });
  go("myhouse", "myhouse_home");
  deed("mending the house", [&] {
    Find::First<HouseUpgrader>()->OpenUpgrader();
    Find::First<GUIUpgrade>()->Upgrading();
  });
  go("ricefield", "home_ricefield");
  deed("buying the field", [&] {
    Find::First<SellField>()->BuyField();
    Quorvel.HUD->PopUp->Yes();
  });
  go("wood", "home_wood");
  deed("putting down a chest", [&] { bag().RemoveItemByItemKey("CHEST", 1), put("CHEST", 12); });
  deed("filling it", [&] {
    bag().InventoryPeer = placed("CHEST")->object();
    bag().TransferItem(bag().GetCollector("STONE"), 5);
  });
  deed("felling a tree", [&] { Find::First<ResourceObject>()->object().Send("Dead"); });
  deed("taking up the chest", [&] { placed("CHEST")->Removeit(); });
  killAtSomeMoments();
}

TEST_F(KillsTest, WhileTradingAndDelivering) {
  quests().AddCompleteKey("FRM1");  // Auntie Led waits for it
  travel("village", "home_village");
  auto led = [] { return somebody("LED")->Get<NPCQuestList>(); };
  for (const char* goods : {"CORN:9", "TOMATO:10,CHILLI:4"}) {
    deed("accepting", [&] {
      Quorvel.HUD->CloseAll();
      led()->NPCOpenQuest();
      watch(0.3f, isTalking);
      led()->NPCAcceptQuest();
    });
    deed("buying", [&] { shop("LED").Buy(bag(), item("CORNSEED"), 4); });
    deed("delivering", [&] {
      watch(4, [] { return quests().DelayPassingQuest <= 0; });
      game_->Send("Grant", goods);
      led()->NPCOpenQuest();
    });
    deed("selling", [&] { bag().Sell(shop("FAT"), bag().GetCollector("CORN"), 1); });
  }
  Quorvel.HUD->CloseAll();
  ASSERT_TRUE(quests().IsCompleted("LED2"));
  go("market", "village_market");
  deed("buying a hen", [&] { shop("CWB").Buy(bag(), item("CHICK"), 1); });
  killAtSomeMoments();
}

TEST_F(KillsTest, WhileRiding) {
  travel("village", "home_village");
  deed("buying a bicycle", [&] { shop("BENZ").Buy(bag(), item("BIKE1"), 1); });
  watch(2);
  deed("mounting", [&] { bike().Driving(); });
  go("home", "home_village");
  deed("getting off", [&] { bike().Pop(); });
  go("myhouse", "myhouse_home");
  go("home", "myhouse_home");
  deed("mounting again", [&] { bike().Driving(); });
  go("village", "home_village");
  deed("parking", [&] { bike().Pop(); });
  deed("selling it", [&] {
    bike().AskToSell();
    Quorvel.HUD->PopUp->Yes();
  });
  killAtSomeMoments();
}

TEST_F(KillsTest, AQuickSlotKeepsItsThing) {
  game_->Send("Grant", "MILK,EGG,CORN");
  frames(300);
  const auto slot = [] { return Quorvel.HUD->shortcuts->Shortcuts[0]; };
  slot()->SetupItem(bag().GetCollector("EGG"));
  Quorvel.playerManager->SaveAtOnce();
  bag().RemoveItemByItemKey("MILK", 1);
  Quorvel.playerManager->SaveOnlyInventory();
  startFrom(SaveTool::GetSaveData());
  frames(120);
  ASSERT_TRUE(slot()->Item);
  EXPECT_EQ(slot()->Item->ItemKey, "EGG");
}

TEST_F(KillsTest, WhatTheDeadLeaveOnForeignGroundIsKeptAsOften) {
  for (const auto& [key, rate] : {std::pair{"ROSE", 1.0f}, {"SALT", -1.0f}}) {
    travel("ricefield", "home_ricefield");
    frames(250);
    Quorvel.SceneConfig->NotOwnSaveItemRate = rate;
    Quorvel.itemManager->DropItem(key, 1, player().object().Position(), false, false, 900, "")->Droping = true;
    player().Immortal = false;
    player().HealthPoint = 0;
    frames(10);
    Quorvel.SceneConfig->NotOwnSaveItemRate = -rate;  // it is drawn once
    Quorvel.save->SaveProperty();
    startFrom(SaveTool::GetSaveData());
    travel("ricefield", "home_ricefield");
    frames(250);
    const auto lies = [key = key](const Ref<ItemDrop>& drop) { return drop->Item == Quorvel.GetItemByKey(key); };
    EXPECT_EQ(std::ranges::any_of(Find::All<ItemDrop>(), lies), rate > 0);
  }
}

TEST_F(KillsTest, OnOnesOwnLandAllStaysThatWasLaidDownAndSomeOfWhatNobodyWanted) {
  for (const auto& [key, laid, stay] : {std::tuple{"ROSE", true, 30}, {"SALT", false, 20}}) {
    frames(250);
    for (int i = 0; i < 30; ++i)
      Quorvel.itemManager->DropItem(key, 1, {kField + 3, 1}, false, false, 60, "")->Droping = laid;
    travel("village", "home_village");
    Quorvel.timer->TimeTravel(1000);
    travel("home");
    frames(250);
    const Ref<ItemData> kind = Quorvel.GetItemByKey(key);
    EXPECT_EQ(std::ranges::count(Find::All<ItemDrop>(), kind, [](const Ref<ItemDrop>& drop) { return drop->Item; }),
              stay);
    for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>()) drop->object().Destroy();
  }
}

TEST_F(KillsTest, WhoeverClosesTheGameOnTheDeathBoardHasDied) {
  travel("wood", "home_wood");
  frames(250);
  const int64_t time = Quorvel.timer->GameTime;
  player().Immortal = false;
  Quorvel.playerManager->Teleport("home", "home_wood");
  frames(10);
  player().HealthPoint = 0;
  frames(100);
  ASSERT_FALSE(player().IsAlive);
  EXPECT_EQ(Scenes::Current(), "wood") << "who falls while a journey is saved goes nowhere";
  Quorvel.playerManager->SaveGame();  // as at the end of a night
  frames(100);
  startFrom(SaveTool::GetSaveData());
  EXPECT_EQ(Scenes::Current(), "myhouse");
  EXPECT_NEAR(player().HealthPoint, player().HealthPointMax / 2, 2);
  EXPECT_NEAR(player().Status.Food, 10, 1);
  EXPECT_GE(Quorvel.timer->GameTime, time + 30);
}
