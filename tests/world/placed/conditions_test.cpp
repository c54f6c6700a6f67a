#include "engine/base/texts.h"
#include "game_test.h"

using PlacedConditionsTest = GameTest;

TEST_F(PlacedConditionsTest, DataThatWouldLoseThingsLaterIsRefusedWithFileAndField) {
  const struct {
    const char *file, *text, *mistake;
  } cases[] = {
      {"templates/Placed/Two", R"({"ConstructionObject": {}, "DirtHole": {}})", "Two: PrepareData"},
      {"templates/Placed/Hut", R"({"ObjectPlaced": {}, "children": [{"TeleportOnPress": {}}]})",
       "Hut: TeleportOnPress"},
      {"templates/Placed/Tank", R"({"ConstructionObject": {}, "children": [{"WellObject": {}}]})", "Tank: WellObject"},
      {"templates/Placed/Corn", R"({"ObjectPlaced": {}, "Plant": {"HavestAndDead": true, "BonusValue": -1}})",
       "Corn: Plant.SpawnTime"},
      {"scenes/quarry", R"({"objects": [{"name": "Rock", "ResourceObject": {"DestroyAfterDead": true}}]})",
       "Rock: DestroyAfterDead"},
      {"scenes/twins", R"({"objects": [{"ObjectEnvironment": {}}, {"name": "Twin", "ObjectEnvironment": {}}]})",
       "Twin: ObjectEnvironment"}};
  for (const auto& c : cases) write(Str(c.file, ".json"), c.text);
  write("scenes/list.json", R"(["quarry", "twins"])");

  // In a process of its own: some readers keep for good what they read from this all but empty folder.
  auto checkAndEnd = [&] {
    DataFiles::CheckAll();
    int missed = 0;
    for (const auto& c : cases) {
      auto tells = [&](const Log::Line& line) {
        return Texts::Contains(line.text, c.file) && Texts::Contains(line.text, c.mistake);
      };
      if (std::ranges::any_of(Log::Lines(), tells)) continue;
      std::cerr << "not told: " << c.mistake << '\n';
      ++missed;
    }
    std::_Exit(missed);
  };
  EXPECT_EXIT(checkAndEnd(), testing::ExitedWithCode(0), "");
}
