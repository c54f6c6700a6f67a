#include <map>

#include "engine/base/texts.h"
#include "engine/data/scene_changes.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "world/building/construction_object.h"
#include "world/farming/plant.h"
#include "world/placed/object_environment.h"
#include "world/vehicles/bike.h"
#include "world/yard_test.h"

class PlacedTest : public YardTest {
 protected:
  static std::string stored() { return SaveTool::GetString("OBJ_" + Quorvel.PlayerUID()); }
  static ObjectPlacedManager& registry() { return *Quorvel.objectManager; }
};

TEST_F(PlacedTest, EverythingThatCanBePutDownIsPaidKeptAndTakenUpAgain) {
  std::map<std::string, std::pair<std::string, Vec3>> expected;
  for (const Ref<ItemData>& thing : Quorvel.itemManager->Items) {
    const DoActionType use = thing->Mod.UseType;
    if (use != DoActionType::Put && use != DoActionType::Building && use != DoActionType::BuildingHome) continue;
    if (!thing->Mod.Consume) continue;  // only skills and animals make these
    SCOPED_TRACE(thing->ItemKey);
    standAt(kField);
    this->use(thing->ItemKey);
    const Ref<ObjectPlaced> made = placed(thing->ItemKey);
    ASSERT_TRUE(made);
    EXPECT_EQ(bag().GetItemNumber(thing->ItemKey), 0);
    // Out of the next one's way.
    const Vec3 place(55 + static_cast<float>(expected.size()), 0);
    made->object().SetPosition(place);
    registry().Objects.back().Position = place;
    expected[thing->ItemKey] = {made->Key, place};
  }
  ASSERT_GE(expected.size(), 20u);

  stayAway(10);
  EXPECT_EQ(Find::All<ObjectPlaced>().size(), expected.size());
  for (const auto& [itemKey, was] : expected) {
    SCOPED_TRACE(itemKey);
    const Ref<ObjectPlaced> back = ObjectPlacedManager::GetObjectByKey(was.first);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->ItemKey, itemKey);
    EXPECT_EQ(back->object().Position(), was.second);
    if (back->Get<ConstructionObject>()) continue;
    back->Removeit();
    back->Removeit();
    frames(1);
    EXPECT_EQ(owned(itemKey), 1);
    EXPECT_EQ(registry().SeedPlaced(itemKey), 0);
  }
}

TEST_F(PlacedTest, WhatStandsHereIsKeptWhenOneRidesBackToTheMenu) {
  const std::string uid = Quorvel.PlayerUID();
  put("CAMPFIRE", kField + 3);
  Quorvel.HUD->SetFavoriteThing(item("BIKE2"));
  const Ref<Bike> bike = Object::Copy(Templates::Load("NPCS/BIKE1"), Vec3(kField, 1))->Get<Bike>();
  bike->CreatUID();
  frames(60);
  bike->Driving();
  frames(60);
  ASSERT_TRUE(player().object().Parent());
  SceneChanges::SliceBy(1);
  Quorvel.HUD->BackToMainMenu();
  Quorvel.HUD->PopUp->Yes();
  for (int i = 0; i < 2000 && Scenes::Current() != "menu"; ++i) frames(1);
  frames(60);
  EXPECT_TRUE(Texts::Contains(stored(), "CAMPFIRE")) << stored();
  EXPECT_EQ(SaveTool::GetString("FAVORITEITEM_" + uid), "BIKE2");
  EXPECT_FALSE(Find::First<PlayerCharacter>());
}

TEST_F(PlacedTest, WhatHasNoRoomCostsNothing) {
  const struct {
    const char *first, *second;
    float step;
    bool fits;
  } cases[] = {{"WOODSPRINKER", "IRONSPRINKER", 1, false},
               {"WOODSPRINKER", "IRONSPRINKER", 2, true},
               {"TRAP", "SMALLTRAP", 1, false},
               {"TRAP", "LAMP", 1, true},
               {"WORKBENCH", "STOVE", 0, false},
               {"STOVE", "CHEST", 0, false},
               {"STOVE", "CHEST", 2, true},
               {"CHICKFARM", "LAMP", 2, false},
               {"CHICKFARM", "TENT", 6, true}};
  for (const auto& [first, second, step, fits] : cases) {
    SCOPED_TRACE(Str(first, ' ', second, ' ', step));
    standAt(kField);
    use(first);
    standAt(kField + step);
    use(second);
    EXPECT_EQ(bool(placed(second)), fits);
    EXPECT_EQ(bag().GetItemNumber(second), fits ? 0 : 1);
    for (const Ref<ObjectPlaced>& thing : Find::All<ObjectPlaced>()) thing->object().Destroy();
  }
}

TEST_F(PlacedTest, GoldenSprinklersStandBesideEachOther) {
  for (int i = 0; i < 3; ++i) player().SpawnThing("BIGSPRINKERSKILL");
  std::vector<float> places;
  for (const Ref<ObjectPlaced>& sprinkler : Find::All<ObjectPlaced>())
    places.push_back(sprinkler->object().Position().x - player().object().Position().x);
  std::ranges::sort(places);
  EXPECT_EQ(places, std::vector<float>({-4, -2, 0}));
}

TEST_F(PlacedTest, ASaveRightAfterALoadLosesNothingAndWhatIsTakenLeavesAtOnce) {
  const Ref<ObjectPlaced> lamp = put("LAMP", 50);
  registry().OnSavePlaced();
  registry().OnLoadPlaced();
  registry().OnSavePlaced();
  EXPECT_TRUE(stored().starts_with("LAMP|"));
  frames(90);
  EXPECT_EQ(Find::All<ObjectPlaced>().size(), 1u);

  lamp->Removeit();
  registry().OnSavePlaced();  // in the same frame
  EXPECT_EQ(stored(), "");
}

TEST_F(PlacedTest, ForeignLandKeepsThingsOnlyByChance) {
  for (int i = 0; i < 300; ++i) registry().AddMoreObject({.Key = Str(i), .ItemKey = "LAMP", .Scene = "wood"});
  registry().AddMoreObject({.Key = "hole", .ItemKey = "DIGER", .Scene = "wood", .Permanence = 0});
  registry().AddMoreObject({.Key = "own", .ItemKey = "FENCE", .Scene = "island", .Permanence = 0});
  registry().OnSavePlaced();
  registry().OnLoadPlaced();
  EXPECT_EQ(registry().SeedPlaced("LAMP"), 300);  // as long as the player stays
  travel("myhouse");
  EXPECT_NEAR(registry().SeedPlaced("LAMP"), 124, 30);
  EXPECT_EQ(registry().SeedPlaced("DIGER") + registry().SeedPlaced("FENCE"), 2);
}

TEST_F(PlacedTest, EachCharacterHasItsOwnFarm) {
  put("LAMP", 50);
  registry().IsOwnedScene.push_back("ricefield");
  registry().OnSavePlaced();
  const std::string first = Quorvel.PlayerUID();
  playNewCharacter();
  EXPECT_TRUE(registry().Objects.empty());
  EXPECT_EQ(std::ranges::count(registry().IsOwnedScene, "ricefield"), 0);
  EXPECT_TRUE(SaveTool::GetString("OBJ_" + first).starts_with("LAMP|"));
}

TEST_F(PlacedTest, NoTextFromASaveCostsTheOtherThings) {
  const char* texts[] = {"",
                         ",",
                         "x",
                         "1",
                         "-1,-1,-1,-1,-1,-1",
                         "3e38,3e38,9223372036854775807,3e38,2147483647,-9223372036854775808",
                         "nan,inf,,,,"};
  std::string records = "LAMP|short|1,0,0&NOSUCH|a|1,0,0|0,0,0||0|0|home|0|0|1&LAMP|far|-3e38,x|||0|0|home|0|0&";
  int number = 0;
  for (const char* key : {"CORNSEED", "DURIANSEED", "HOE", "DIRT", "PUMP", "TRAP", "TROUGH", "TANK"})
    for (const char* text : texts) records += Str(key, '|', ++number, "|50,0,0|0,0,0|", text, "|0|0|home|0|0|1&");
  SaveTool::SetString("OBJ_" + Quorvel.PlayerUID(), records + "FENCE|good|60,0,0|0,0,0||0|0|home|0|0|1&");
  registry().OnLoadPlaced();
  registry().PlaceAll();
  for (const Ref<ObjectEnvironment>& thing : Find::All<ObjectEnvironment>())
    for (const char* text : texts) thing->object().Send("ApplyData", text);
  frames(200);
  EXPECT_TRUE(ObjectPlacedManager::GetObjectByKey("good"));
  for (const Ref<Plant>& plant : Find::All<Plant>()) EXPECT_LE(plant->FruitCount, plant->FruitCountMax);
  registry().OnSavePlaced();
  EXPECT_NE(stored().find("FENCE|good|"), std::string::npos);
}

// Also in the wood, where all else that lies on the ground is forgotten.
TEST_F(PlacedTest, AChestKeepsItsThingsOverAJourneyAndSpillsThemForGoodWhenTakenUp) {
  const std::vector<std::string> goods = {"NAIL", "DIRT"};
  for (const char* scene : {"home", "wood"}) {
    SCOPED_TRACE(scene);
    travel(scene);
    const Ref<CharacterInventory> chest = put<CharacterInventory>("CHEST", 20);
    put("CHEST", 22);
    frames(5);
    for (const std::string& key : goods) chest->AddItemByItemData(item(key), 7);
    stayAway(1);
    stayAway(1);
    for (const std::string& key : goods) EXPECT_EQ(owned(key), 0) << key;
    for (const Ref<ObjectPlaced>& thing : Find::All<ObjectPlaced>()) thing->Removeit();
    frames(2);
    stayAway(700);
    for (const std::string& key : goods) EXPECT_EQ(owned(key), 7) << key;
    EXPECT_EQ(owned("CHEST"), 2);
  }
}

TEST_F(PlacedTest, WhatIsDearIsNotLeftWhereItWouldBeLost) {
  travel("village", "home_village");
  use("IRONSPRINKER");
  EXPECT_EQ(bag().GetItemNumber("IRONSPRINKER"), 1);

  travel("wood", "home_wood");
  for (int i = 0; i < 5; ++i)
    for (const char* key : {"CHEST", "CAMPFIRE", "TRAP", "LAMP", "HAMMOCK", "WOODSPRINKER"}) put(key, 5);
  stayAway(1);
  EXPECT_EQ(registry().Objects.size(), 30);
}
