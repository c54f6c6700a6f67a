#include "core/facade/kinds.h"

#include "engine/data/data_files.h"
#include "engine/data/record_file.h"
#include "engine/data/templates.h"
#include "engine/objects/component.h"

RECORD(PairedKey) { FIELDS(FruitItemKey, SeedItemKey) }
RECORD(BedPlace) { FIELDS(Scene, Place) }
RECORD(Spacing) { FIELDS(Keys, Distance) }
RECORD(Kinds) {
  FIELDS(Fish, Shields, Knives, Swords, FromAnimals, FromTrees, AskedBeforeSale, AskedBeforeForging, RaftMaterials,
         Ores, NoCreatures, FarmAnimals, ClosestFriends, Summoned, JobQuests, BuiltScenes, Backstage, HomeAndFarm,
         OwnedFromTheStart, Beds)
  FIELDS(Ammunition, Potions, BoxingGear, ChefsDishes, FishingRods, RareFish, RaftFish, PirateTreasure, SweptAway,
         Spacings)
}

const Kinds& Kinds::Get() {
  static const Kinds kinds = [] {
    Kinds read;
    ReadRecord("kinds.json", read);
    return read;
  }();
  return kinds;
}

void CheckItemKeys(const std::string& file, const std::vector<std::string>& keys) {
  for (const std::string& key : keys)
    if (!Templates::Exists("Items/" + key)) DataFiles::Mistake(file, 0, Str("there is no item \"", key, "\""));
}

static const bool kindsAreChecked = DataFiles::AddReader("kinds.json", [] {
  const Kinds& kinds = Kinds::Get();
  for (const auto* items :
       {&kinds.Fish, &kinds.Shields, &kinds.Knives, &kinds.Swords, &kinds.FromAnimals, &kinds.FromTrees,
        &kinds.AskedBeforeSale, &kinds.AskedBeforeForging, &kinds.RaftMaterials, &kinds.Ammunition, &kinds.Potions,
        &kinds.BoxingGear, &kinds.ChefsDishes, &kinds.FishingRods, &kinds.RareFish, &kinds.RaftFish,
        &kinds.PirateTreasure, &kinds.SweptAway})
    CheckItemKeys("kinds.json", *items);
  for (const Spacing& spacing : kinds.Spacings) CheckItemKeys("kinds.json", spacing.Keys);
  for (const PairedKey& pair : kinds.Ores) CheckItemKeys("kinds.json", {pair.FruitItemKey, pair.SeedItemKey});
});
