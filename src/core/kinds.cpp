#include "core/kinds.h"

#include "engine/objects/component.h"
#include "engine/objects/record_file.h"

RECORD(PairedKey) { FIELDS(FruitItemKey, SeedItemKey) }
RECORD(BedPlace) { FIELDS(Scene, Place) }
RECORD(Kinds) {
  FIELDS(Fish, Shields, Knives, Swords, FromAnimals, FromTrees, Irreplaceable, RaftMaterials, Ores, NoCreatures,
         FarmAnimals, ClosestFriends, Teachers, JobQuests, BuiltScenes, Beds)
}

const Kinds& Kinds::Get() {
  static const Kinds kinds = [] {
    Kinds read;
    ReadRecord("kinds.json", read);
    return read;
  }();
  return kinds;
}
