#pragma once
#include <string>
#include <vector>

#include "characters/body/character_system.h"

class AIController;
class ItemData;
class NPCQuestList;
struct WarpStructure;

// Everybody who isn't the player: villagers, shopkeepers, followers, farm animals, creatures, bosses.
class NPCCharacter : public CharacterSystem {
 public:
  bool IsPet = false, IsProp = false;
  std::vector<std::string> FoodTag;
  float EatingNum = 1;
  bool IsCanSick = false, IsCanHungry = true;
  Ref<ItemData> HealItem;

  // --- what it gives and how it grows, in game seconds
  bool CanSpawn = true, AutomaticSpawn = false, CanFarm = false;
  float HungryCountMax = 60, SpawnCountMax = 1000, NewAgeTimeMax = 5000, HungryEatMax = 10;
  float IsSicked = 0, FoodUsed = 0.1f;
  Ref<ItemData> Result;
  int ResultNum = 1;
  bool Spawned = false;
  bool HasNext = false;
  Ref<Object> NewAge;

  bool CanTakeAura = true;  // the player's burning air may hurt it
  int MaxRelationShip = 10;
  float EXPGive = 10, JobEXPGive = 20;
  bool CanSaveData = true;
  std::string SavedData;  // without "&" and ":"
  Ref<AIController> AI;
};
