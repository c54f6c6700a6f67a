#include "engine/base/texts.h"
#include "game_test.h"

using DataConditionsTest = GameTest;

TEST_F(DataConditionsTest, DataThatWouldGoWrongLaterIsRefusedWithFileLineAndField) {
  struct Case {
    std::string file, text, mistake;
  };
  auto item = [](const char* key, const char* fields, const char* field) -> Case {
    return {Str("templates/Items/", key), Str(R"({"ItemData": {"ItemKey": ")", key, "\",\n", fields, "}}"),
            Str(key, ": ", field)};
  };
  auto scene = [](const char* name, const char* second, const char* mistake) -> Case {
    return {
        Str("scenes/", name),
        Str(R"({"objects": [{"ObjectEnvironment": {}, "CharacterCrafter": {"KeySuffix": "a"}},)", '\n', second, "]}"),
        mistake};
  };
  // Each mistake stands in the second line of its file.
  const Case cases[] = {
      {"templates/Items/Comma", "{\"ItemData\": {\n\"ItemKey\": \"A,B\"}}", "A,B: ItemKey"},
      item("HAT", R"("Type": "HeadEquip", "Stack": true)", "Stack"),
      item("CAP", R"("Type": "HeadEquip", "Stack": false, "Mod": {"AtkSpeed": 1})", "Mod.AtkSpeed"),
      item("CAN", R"("Stack": false, "CanUpgrade": true, "DataMax": 5)", "CanUpgrade"),
      item("JUG", R"("WeightCarryEffect": true)", "WeightCarryEffect"),
      item("COW", R"("Type": "NPC", "Mod": {"ObjectSpawn": []})", "Mod.ObjectSpawn"),
      {"templates/Game/Recipes", R"({"CraftingManager": {"Recipes": [{"ItemResult": "Items/JUG"},
          {"ItemResult": "Items/HAT", "TimeBuild": 0, "ItemNeeds": ["CAP:2"]}]}})",
       "HAT: TimeBuild"},
      {"templates/Game/Recipes", "", "HAT: ItemNeeds"},
      {"templates/Smith",
       "\n"
       R"({"CharacterRepair": {}})",
       "Smith: WaitingForPick"},
      {"templates/GUI/Forge",
       "\n"
       R"({"GUIUpgradeItem": {}})",
       "Forge: ItemsNeededs"},
      {"templates/GUI/Paper",
       "\n"
       R"({"GUIDetail": {}})",
       "Paper: GUIDetail.ButtonOptions"},
      {"templates/GUI/Slot",
       "\n"
       R"({"GUIItem": {"ButtonOptions": ["."]}})",
       "Slot: GUIItem.ButtonOptions"},
      {"templates/GUI/Recipe",
       "\n"
       R"({"GUICraftRecipe": {}})",
       "Recipe: GUICraftRecipe.Mode"},
      {"templates/Placed/Two",
       "\n"
       R"({"ConstructionObject": {}, "DirtHole": {}})",
       "Two: PrepareData"},
      {"templates/Placed/Wet",
       "\n"
       R"({"ConstructionObject": {}, "tag": "waterstorage"})",
       "Wet: tag"},
      {"templates/Placed/Hut", R"({"ObjectPlaced": {}, "children": [
          {"TeleportOnPress": {}}]})",
       "Hut: TeleportOnPress"},
      {"templates/Placed/Oven", R"({"ObjectPlaced": {}, "children": [
          {"CharacterCrafter": {}}]})",
       "Oven: CharacterCrafter"},
      {"templates/Placed/Pot",
       "\n"
       R"({"ObjectPlaced": {}, "InteractiveTrigger": {}, "tag": "Pot"})",
       "Pot: tag"},
      {"templates/Placed/Tank", R"({"ConstructionObject": {}, "children": [
          {"WellObject": {}}]})",
       "Tank: WellObject"},
      {"templates/Placed/Corn",
       "\n"
       R"({"ObjectPlaced": {}, "Plant": {"HavestAndDead": true, "BonusValue": -1}})",
       "Corn: Plant.SpawnTime"},
      scene("quarry", R"({"name": "Rock", "ResourceObject": {"DestroyAfterDead": true}})", "Rock: DestroyAfterDead"),
      scene("twins", R"({"name": "Twin", "ObjectEnvironment": {}})", "Twin: ObjectEnvironment"),
      scene("kitchen", R"({"name": "Stove", "CharacterCrafter": {"KeySuffix": "a"}})", "Stove: KeySuffix"),
      scene("store", R"({"name": "Chest", "CharacterInventory": {"SelfSave": true}})", "Chest: KeySuffix"),
      scene("hall",
            R"({"name": "Mirror", "CopyItemChest": {}, "CharacterInventory": {"SelfSave": true, "KeySuffix": "m"}})",
            "Mirror: SelfSave"),
      scene("dry", R"({"name": "Air", "GameAtmosphere": {}})", "Air: GameAtmosphere.Sky"),
      scene("field", R"({"name": "Field", "LevelConfig": {"CanPlant": true}})", "Field: CanPlant")};
  for (const Case& c : cases)
    if (!c.text.empty()) write(c.file + ".json", c.text);
  write("scenes/list.json", R"(["quarry", "twins", "kitchen", "store", "hall", "dry", "field"])");

  // In a process of its own: some readers keep for good what they read from this all but empty folder.
  auto checkAndEnd = [&] {
    DataFiles::CheckAll();
    int missed = 0;
    for (const Case& c : cases) {
      auto tells = [&](const Log::Line& line) {
        return Texts::Contains(line.text, Str(c.file, ".json:2: ", c.mistake));
      };
      if (std::ranges::any_of(Log::Lines(), tells)) continue;
      std::cerr << "not told: " << c.mistake << '\n';
      ++missed;
    }
    std::_Exit(missed);
  };
  EXPECT_EXIT(checkAndEnd(), testing::ExitedWithCode(0), "");
}
