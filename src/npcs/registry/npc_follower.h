#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "engine/objects/ref.h"

class NPCCharacter;

// One who lives with the player: follower, pet, farm animal, spouse. The record outlives the figure, which exists only
// while its scene is open. Times are game seconds.
struct NPCFollower {
  static constexpr const char* kFollowing = "Following";

  std::string NPCKey, UID;
  std::string SceneStay;  // "Following", "home" or a scene
  std::string SceneKey;   // which of the buildings that share the scene; empty for any
  float FoodAround = 0;   // what it could reach at the last save
  std::string Name;
  int64_t UntilGameTime = 0;  // how long the player was away
  int64_t GameTimeTmp = 0;    // when it was last in the player's scene
  float FoodUsed = 0;
  std::vector<std::string> FoodTag;
  bool CanFarm = false, CanSpawnRes = false, CanAutoSpawnRes = false;
  float SpawnResTime = 0, SpawnResTimeMax = 0;
  float HungryCount = 0, HungryCountMax = 0;
  float EatNum = 0, HungryEat = 0, HungryEatMax = 0;  // meals: taken, and those that end the hunger
  float AgeCount = 0, IsSicked = 0;
  bool IsHungry = false;
  int HP = 0;
  bool IsSpawned = false;  // its produce waits to be taken
  float NewAgeTime = 0, NewAgeTimeMax = 0;
  bool HasNext = false;
  Ref<NPCCharacter> NpcCharacter;
  bool IsReady = false;

  bool IsFollowing() const { return SceneStay == kFollowing; }
  bool IsWell() const { return !IsHungry && IsSicked <= 0; }

  // As the save keeps it, between ",". Fields that are missing or no numbers read as 0.
  static auto Stored(auto& r) {
    return std::tie(r.UID, r.NPCKey, r.SceneStay, r.SceneKey, r.Name, r.GameTimeTmp, r.HP, r.AgeCount, r.IsSicked,
                    r.UntilGameTime, r.HungryCount, r.HungryCountMax, r.EatNum, r.HungryEat, r.HungryEatMax,
                    r.SpawnResTime, r.SpawnResTimeMax, r.IsSpawned, r.FoodTag, r.NewAgeTime, r.NewAgeTimeMax, r.HasNext,
                    r.CanSpawnRes, r.CanAutoSpawnRes, r.CanFarm, r.FoodAround);
  }
  std::string Text() const;
  static NPCFollower FromText(std::string_view text);
};
