#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/picture.h"
#include "engine/objects/component.h"

class NPCCharacter;

// What the lists and screens tell about somebody.
struct NPC {
  std::string NPCKey, NameENG, Name;
  Picture Icon;
  int MaxRelationShip = 0;
};

// Somebody lives in that scene for good.
struct NPCOldStay {
  std::string NPCKey, Scene;
};

// Where somebody is to be found, and between which hours.
struct NPCOnTime {
  std::string Key, Scene;
  float Start = 0, End = 0;
};

// One who lives with the player: follower, pet, farm animal, spouse. The record outlives the figure, which exists only
// while its scene is open.
struct NPCFollower {
  std::string NPCKey, UID;
  std::string SceneStay;  // "Following", "home" or a scene
  std::string SceneKey;
  float FoodAround = 0;
  std::string Name;
  int64_t UntilGameTime = 0, GameTimeTmp = 0;
  float FoodUsed = 0;
  std::vector<std::string> FoodTag;
  bool CanFarm = false, CanSpawnRes = false, CanAutoSpawnRes = false;
  float SpawnResTime = 0, SpawnResTimeMax = 0;
  float HungryCount = 0, HungryCountMax = 0;
  float EatNum = 0, HungryEat = 0, HungryEatMax = 0;
  float AgeCount = 0, IsSicked = 0;
  bool IsHungry = false;
  int HP = 0;
  bool IsSpawned = false;
  float NewAgeTime = 0, NewAgeTimeMax = 0;
  bool HasNext = false;
  Ref<NPCCharacter> NpcCharacter;
};

// Knows everybody of the world, and keeps those who live with the player.
class NPCManager : public Component {
 public:
  int FollowingCount = 0, CanFollowingCount = 7;
  std::vector<NPCFollower> FollowerList;
  std::vector<NPCOldStay> NPCMustStay;
  std::vector<NPC> NPCDatas;
  std::vector<NPCOnTime> NpcOnTime;
  std::vector<std::string> SceneCanStayIfWedded, NPCMustMultiple, SceneBuilded;
  bool IsSpawnedNPC = false, IsNPCLoadReady = false;

  void AddNPC(Ref<NPCCharacter> newNpc, const std::string& sceneStay, const std::string& sceneStayUID);
  bool IsFollowing(std::string_view key) const;    // goes with the player now
  bool IsInFollowing(std::string_view key) const;  // lives with the player
  int GetFollowCount() const;
  std::string GetStay(std::string_view npcKey) const;
  bool IsBuildedScene(std::string_view sceneNPC) const;
  bool IsOldScene(std::string_view scene, std::string_view key) const;
  bool IsNPCInTime(std::string_view key) const;
  static std::string IsWhoSellingThings(std::string_view itemKey);  // "" when nobody does
  void UpdateAllNPC(float time);  // they grow, eat, fall sick and give what they give, for so many game seconds
  float GetFoodCountInScene(const NPCFollower& follwer) const;  // what it can reach; where the place feeds it, endless
  static Ref<NPCCharacter> FindSceneNPCByNPCKey(std::string_view npckey);
  static Ref<NPCCharacter> FindSceneNPCbyNPCUID(std::string_view uid);

 private:
  bool growUp(NPCFollower& follower);
  void fallSick(NPCFollower& follower, float time);
  void produce(NPCFollower& follower, float time);
  void eat(NPCFollower& follower, float time);
  Routine removeFood(std::string uid, float time);
};
