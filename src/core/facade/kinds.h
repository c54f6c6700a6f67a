#pragma once
#include <string>
#include <vector>

#include "core/quorvel.h"

// Where one wakes up in a bedroom.
struct BedPlace {
  std::string Scene;
  Vec3 Place;
};

// Things that must not stand closer to their like than so.
struct Spacing {
  std::vector<std::string> Keys;
  float Distance = 0;
};

// What the rules treat alike, as data/kinds.json lists it: items, people, quests and scenes by their keys.
struct Kinds {
  std::vector<std::string> Fish, Shields, Knives, Swords, FromAnimals, FromTrees, RaftMaterials;
  std::vector<std::string> AskedBeforeSale, AskedBeforeForging;
  std::vector<std::string> Ammunition, Potions, BoxingGear, ChefsDishes, FishingRods, RareFish, RaftFish;
  std::vector<std::string> PirateTreasure, SweptAway;
  std::vector<Spacing> Spacings;
  std::vector<PairedKey> Ores;
  std::vector<std::string> NoCreatures, FarmAnimals, ClosestFriends, Summoned;
  std::vector<std::string> JobQuests, BuiltScenes, Backstage, HomeAndFarm, OwnedFromTheStart;
  std::vector<BedPlace> Beds;

  static const Kinds& Get();
};

// For data files that name items by their keys: reports those that don't exist.
void CheckItemKeys(const std::string& file, const std::vector<std::string>& keys);
