#pragma once
#include <string>
#include <vector>

#include "core/quorvel.h"

// What the rules treat alike, as data/kinds.json lists it: items, people and quests by their keys.
struct Kinds {
  std::vector<std::string> Fish, Shields, Knives, Swords, FromAnimals, FromTrees, Irreplaceable, RaftMaterials;
  std::vector<PairedKey> Ores;
  std::vector<std::string> NoCreatures, FarmAnimals, ClosestFriends, Teachers;
  std::vector<std::string> JobQuests;

  static const Kinds& Get();
};
