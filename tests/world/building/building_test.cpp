#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/crafting/crafter_system.h"
#include "minigames/space_war/space_war_game_play.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "world/building/construction_object.h"
#include "world/building/gui_upgrade.h"
#include "world/building/object_trap.h"
#include "world/building/removal_guards.h"
#include "world/building/tent_object.h"
#include "world/building/upgrades.h"
#include "world/farming/peting_object.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/sleeper.h"
#include "world/interaction/teleport_on_press.h"
#include "world/yard_test.h"

class BuildingTest : public YardTest {
 protected:
  void passDoor(const Ref<TeleportOnPress>& door) {
    door->Select();
    frames(60);
    settle();
  }
  void passDoorOf(const std::string& key) {
    passDoor(ObjectPlacedManager::GetObjectByKey(key)->Get<TeleportOnPress>());
  }
  void leave() { passDoor(Find::First<TeleportOnPress>()); }
  void upgrade(HouseUpgrader& plan) {
    for (const ItemFree& need : plan.itemsNeed) give(need.Item->ItemKey, need.Count);
    plan.OpenUpgrader();
    Quorvel.HUD->UpgradeGUI->Upgrading();
    frames(120);
  }
};

TEST_F(BuildingTest, ASiteTakesOnlyWhatItsStepLacksAndRemembersIt) {
  game_->Send("Hold", "LAMP");
  give("WOOD2", 3);
  player().Building(put("CHICKFARM", kField + 8)->object());
  frames(90);
  EXPECT_FALSE(placed("LAMP"));  // the stoop puts nothing down
  stayAway(1);
  const Ref<ConstructionObject> site = placed<ConstructionObject>("CHICKFARM");
  EXPECT_EQ(site->ItemInBuilded, 3);
  give("WOOD2", 25);
  site->BuildProcess();
  EXPECT_EQ(bag().GetItemNumber("WOOD2"), 8);
  EXPECT_EQ(site->currentForm, 1);
}

TEST_F(BuildingTest, EachHenhouseHasItsOwnDoorFloorAndFeeder) {
  std::vector<std::string> keys;
  for (float x : {50.0f, 62.0f}) {
    const Ref<ConstructionObject> site = put<ConstructionObject>("CHICKFARM", x);
    site->ApplyData("3,0,0");
    keys.push_back(site->Key);
  }
  frames(2);
  passDoorOf(keys[1]);
  ASSERT_EQ(Scenes::Current(), "chickfarm");
  Quorvel.itemManager->DropItem("STONE", 1, {3, 1}, false, true, 1000, "");
  upgrade(*Find::First<FarmUpgrader>());
  give("PIGFEED", 1);
  Find::First<AutoPetting>()->Active();
  frames(2);
  EXPECT_EQ(Find::First<PetingObject>()->FoodHas, 50);
  leave();
  EXPECT_NEAR(player().object().Position().x, 62, 2);

  for (size_t i : {0u, 1u}) {
    const Ref<ObjectPlaced> house = ObjectPlacedManager::GetObjectByKey(keys[i]);
    EXPECT_EQ(house->Get<PreventDestroyBuilder>()->DestroyTrigger->IsShown(), i == 0);
    EXPECT_EQ(house->Get<ConstructionUpgraded>()->Upgraded->IsShown(), i == 1);
  }
  for (size_t i : {0u, 1u}) {
    passDoorOf(keys[i]);
    EXPECT_EQ(bool(Find::First<AutoPetting>()), i == 1);
    EXPECT_EQ(Find::First<PetingObject>()->FoodHas, i == 1 ? 50 : 0);
    leave();
  }
}

TEST_F(BuildingTest, APlanTellsWhatItsHouseWillAskFor) {
  int pieces = 0;
  for (const ItemNeedBuildText& need : item("HOMEPLAN")->BuildNeeds) pieces += need.Number;
  EXPECT_EQ(pieces, 440);
}

TEST_F(BuildingTest, NothingIsPutBehindTheEndOfAPlaceAndNoHouseOnASlope) {
  const struct {
    float x;
    const char* key;
    int left;
  } cases[] = {{81.5f, "CHICKFARM", 1}, {79, "FARM", 1}, {29, "HOMEPLAN", 1}, {kField, "TENT", 0}};
  for (const auto& [x, key, left] : cases) {
    standAt(x);
    use(key);
    EXPECT_EQ(bag().GetItemNumber(key), left) << key << " at " << x;
  }
}

TEST_F(BuildingTest, ATentThatIsNotEmptyCannotBeFolded) {
  const std::string key = put("TENT", 50)->Key;
  passDoorOf(key);
  Quorvel.itemManager->DropItem("STONE", 1, {3, 1}, false, true, 1000, "");
  leave();
  placed<TentObject>("TENT")->DestroyMe();
  frames(2);
  ASSERT_TRUE(placed("TENT"));

  passDoorOf(key);
  Find::First<ItemDrop>()->object().Destroy();
  leave();
  placed<TentObject>("TENT")->DestroyMe();
  frames(2);
  EXPECT_FALSE(placed("TENT"));
  EXPECT_EQ(owned("TENT"), 1);
}

TEST_F(BuildingTest, EachTentHasItsOwnLampWhichWaitsForTheNextWhenThatIsFolded) {
  const std::string first = put("TENT", 50)->Key, second = put("TENT", 60)->Key;
  const auto hasLamp = [&](const std::string& tent) {
    passDoorOf(tent);
    const bool found = bool(placed("LAMP"));
    leave();
    return found;
  };
  passDoorOf(first);
  put("LAMP", 3);
  leave();
  EXPECT_FALSE(hasLamp(second));
  EXPECT_TRUE(hasLamp(first));
  ObjectPlacedManager::GetObjectByKey(first)->Get<TentObject>()->DestroyMe();
  frames(2);
  EXPECT_TRUE(hasLamp(second));
  EXPECT_FALSE(hasLamp(put("TENT", 70)->Key));
}

TEST_F(BuildingTest, WhoeverDreamsInAHouseOfHisOwnWakesAmongHisThings) {
  const std::string uid = Quorvel.PlayerUID();
  for (const char* kind : {"TENT", "HOMEPLAN"}) {
    SCOPED_TRACE(kind);
    bag().PillBeforeSpace();
    passDoorOf(put(kind, 60)->Key);
    const std::string room = Scenes::Current();
    Quorvel.itemManager->DropItem("STONE", 1, {3, 1}, false, true, 1000, "");
    Quorvel.HUD->SleepBed({});
    frames(120);
    Find::First<SpaceWarGamePlay>()->Done();
    frames(2);
    settle();
    ASSERT_EQ(Scenes::Current(), room);
    EXPECT_FALSE(bag().EatPill());
    EXPECT_EQ(Find::All<ItemDrop>().size(), 1u);

    Quorvel.BackToMainmenuScene();
    for (int i = 0; i < 2000 && Scenes::Current() != "menu"; ++i) frames(1);
    frames(60);
    Quorvel.character->SelectPlayer(uid);
    Quorvel.playerManager->EnterGame();
    Quorvel.IsPlaying = true;
    frames(60);
    settle();
    leave();
    ASSERT_EQ(Scenes::Current(), "home") << "not back into the dream";
    EXPECT_NEAR(player().object().Position().x, 60, 2);
    placed(kind)->object().Destroy();
  }
}

TEST_F(BuildingTest, TheHouseIsMendedOnlyForItsPriceAndWakesWhoLiesOnTheOldMat) {
  travel("myhouse");
  const Ref<HouseUpgrader> plan = Find::First<HouseUpgrader>();
  plan->OpenUpgrader();
  Quorvel.HUD->UpgradeGUI->Upgrading();
  EXPECT_FALSE(Quorvel.playerManager->IsEvented("UPGRADED"));

  Find::First<Sleeper>()->Select();
  upgrade(*plan);
  EXPECT_TRUE(Find::Named("FullBed") && !Find::Named("SleepingBag"));
  EXPECT_EQ(bag().GetItemNumber("WOOD2"), 0);
  EXPECT_TRUE(player().IsEnabled());
}

TEST_F(BuildingTest, ANightEndsInTheMorningAndIsSleptOnce) {
  travel("myhouse");
  const auto moon = [] { return Find::Named("Moon"); };
  for (float hour : {15.0f, 18.5f, 19.05f, 21.0f, 23.0f, 2.8f}) {
    game_->Send("WaitUntil", hour);
    frames(1);
    Find::First<Sleeper>()->Select();
    frames(120);
    ASSERT_EQ(bool(moon()), hour > 19 || hour < 3) << hour;
    if (!moon()) continue;
    moon()->Get<InteractiveTrigger>()->DoActive(player().object());
    frames(120);
    EXPECT_FALSE(moon()) << hour;
    EXPECT_GT(Quorvel.timer->WorldDate.deltaHour, 3.5f) << hour;
    EXPECT_LT(Quorvel.timer->WorldDate.deltaHour, hour < 3 ? 15 : 12) << hour;
  }
}

TEST_F(BuildingTest, TheMendedHouseTakesOverWhatCooksAndWhatLiesInTheChestOnce) {
  auto stove = [](const char* name) { return Find::Named(name)->Get<CharacterCrafter>(); };
  auto chest = [](const char* name) { return Find::Named(name)->Get<CharacterInventory>(); };
  travel("myhouse");
  game_->Send("Grant", "RICE,POT");
  stove("HomeStove")->PreInventory = bag();
  ASSERT_TRUE(stove("HomeStove")->Craft(stove("HomeStove")->GetCraftAble()[0], 1));
  chest("Chest")->AddItemByItemData(item("GOLD"), 3);
  frames(1);
  upgrade(*Find::First<HouseUpgrader>());
  chest("BigChest")->AddItemByItemData(item("PEARL"), 2);
  for (int visit = 0; visit < 2; ++visit) {
    travel("home");
    travel("myhouse");
    EXPECT_EQ(stove("NewStove")->MyCrafts.size(), 1);
    EXPECT_EQ(chest("BigChest")->GetItemNumber("GOLD") + chest("BigChest")->GetItemNumber("PEARL"), 5);
  }
}

TEST_F(BuildingTest, AFenceKeepsAHenOnItsSide) {
  put("FENCE", 60);
  const Ref<AIController> hen = Object::Copy(Templates::Load("NPCS/CHICK"), {61.5f, 0.2f})->Get<AIController>();
  for (int attempt = 0; attempt < 3; ++attempt) {
    frames(30);
    hen->MoveBackTo({55, 0});
    frames(150);
    EXPECT_GT(hen->object().Position().x, 60);
  }
}

TEST_F(BuildingTest, ABoughtFieldKeepsAllThatIsPutOnIt) {
  travel("ricefield", "home_ricefield");
  for (int32_t money : {999999, 1000005}) {
    bag().Money = money;
    Find::First<SellField>()->BuyField();
    Quorvel.HUD->PopUp->Yes();
    frames(30);
  }
  EXPECT_EQ(bag().Money, 5);
  for (int i = 0; i < 20; ++i) put("FENCE", 18);
  stayAway(1);
  EXPECT_FALSE(Find::First<SellField>());
  EXPECT_EQ(Quorvel.objectManager->SeedPlaced("FENCE"), 20);
}

TEST_F(BuildingTest, ATrapHoldsAnEnemyUntilItIsTakenUp) {
  const Ref<ObjectTrap> trap = put<ObjectTrap>("SMALLTRAP", 60);
  trap->Chance = 100;
  const Ref<Object> boar = Object::Make("Boar");
  boar->SetPosition(Vec2(60, 0.5f));
  boar->Add<Body>();
  boar->Add<CircleCollider>();
  boar->Add<NPCCharacter>()->Team = 4;
  boar->Add<AIController>();
  boar->SetTag("Enemy");
  frames(10);
  ASSERT_TRUE(trap->Trapped);
  EXPECT_TRUE(boar->Get<NPCCharacter>()->IsLocked);
  EXPECT_LT(trap->HP, 8);
  EXPECT_EQ(boar->Children().size(), 1u) << "its fright";
  trap->Remove();
  frames(2);
  EXPECT_FALSE(boar->Get<NPCCharacter>()->IsLocked);
  EXPECT_TRUE(boar->Children().empty());
  EXPECT_EQ(owned("SMALLTRAP"), 1);
  EXPECT_EQ(put<ObjectTrap>("SMALLTRAP", 50)->HP, 8);

  const Ref<ObjectTrap> worn = put<ObjectTrap>("TRAP", boar->Position().x);
  worn->Chance = 100;
  worn->HP = 0.01f;
  frames(10);
  EXPECT_FALSE(worn);
  EXPECT_EQ(owned("TRAP"), 0);
}

TEST_F(BuildingTest, TakingUpWhatWasPutDownEarnsNoBounty) {
  const int32_t money = bag().Money;
  for (const char* key : {"TENT", "WOODSPRINKER"}) {
    const Ref<DamageManager> thing = put<DamageManager>(key, 50);
    bag().MoneyGainAll = 100;
    thing->Dead();
  }
  EXPECT_EQ(bag().Money, money);
}
