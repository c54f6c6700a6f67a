#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "npcs/registry/npc_follower.h"

class LevelConfig;
class NPCCharacter;
class NPCQuestList;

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

  std::string Hours() const;  // "07:00-20:00"
};

// Knows everybody of the world (the templates under NPCS/), and keeps the records of those who live with the player.
// A pointer to a record holds until the list of records changes.
//
// Its sources: this one's namesake (catalogue, searches, records), _save, _life (hours, hunger, growth) and _placement.
class NPCManager : public Component {
 public:
  int FollowingCount = 0;  // rows of the follower panel
  int CanFollowingCount = 7;
  std::vector<NPCFollower> FollowerList;
  std::vector<NPCOldStay> NPCMustStay;
  std::vector<NPC> NPCDatas;
  std::vector<NPCOnTime> DaySchedule;  // as the data gives it
  std::vector<NPCOnTime> NpcOnTime;
  std::vector<std::string> SceneCanStayIfWedded;
  std::vector<std::string> NPCMustMultiple;  // keys of which a scene may hold several
  std::vector<std::string> SceneBuilded;     // scenes that many buildings share

  // --- the catalogue and the templates
  NPC* GetNPCData(std::string_view npcKey);  // a quest's key names its giver too
  static Ref<NPCQuestList> GetNPCQuestList(std::string_view npcKey);
  static std::string IsWhoSellingThings(std::string_view itemKey);  // "" when nobody does
  static Ref<NPCCharacter> FindNPCObjectResourceByKey(std::string_view npckey);
  static Ref<NPCCharacter> FindNPCByKey(std::string_view npcKey) { return FindNPCObjectResourceByKey(npcKey); }

  // --- the figures of this scene
  static Ref<NPCCharacter> FindSceneNPCByNPCKey(std::string_view npckey);
  static Ref<NPCCharacter> FindSceneNPCbyNPCUID(std::string_view uid);

  // --- the records
  NPCFollower* FindFollowNPCByUID(std::string_view uid);
  bool IsFollowing(std::string_view key) const;    // goes with the player now
  bool IsInFollowing(std::string_view key) const;  // lives with the player
  bool IsNPCFollowingbyNPCUID(std::string_view uid) const;
  int GetFollowCount() const;
  int CountStaying(std::string_view scene, std::string_view sceneKey) const;
  void SetStay(std::string_view npcKey, std::string_view sceneStay, std::string_view sceneKey);
  void AddNPC(Ref<NPCCharacter> newNpc, std::string sceneStay, std::string sceneStayUID);
  void RemoveFollowNPCByUID(std::string_view uid);  // it stays where the player is now
  void RemoveFollowNPCByNPCKey(std::string_view key);
  void RemoveFollowing(std::string_view npcKey) { RemoveFollowNPCByNPCKey(npcKey); }
  void RemoveNPC(Ref<NPCCharacter> npc);
  void HasFallen(std::string_view uid);
  static bool IsBoughtDog(const NPCFollower& companion);
  void NPCUnfollowing();                                             // the player has died: the unwed brides go home
  static void Refresh();                                             // the follower panel
  static void TellParting(const NPCCharacter& npc, bool staysHere);  // there was no room in the company
  bool IsOldScene(std::string_view scene, std::string_view key) const;
  bool IsBuildedScene(std::string_view sceneNPC) const;
  bool IsNPCStayInScene(const NPCFollower& npc) const;
  static void SetRelationLevelByKey(std::string_view key, int level);
  static void SetRelationLevelByKeyNoOver(std::string_view key, int level);

  // --- saving and loading (npc_manager_save.cpp)
  void OnSaveNPCs();
  void LoadNPCs();
  static void SaveNPCData();
  void LoadSceneNPC();

  // --- hours and the life of animals (npc_manager_life.cpp)
  void SetupNPCOnTimes() { NpcOnTime = DaySchedule; }
  bool IsNPCInTime(std::string_view key) const;
  void UpdateAllNPC(float time);  // they grow, eat, fall sick and give what they give, for so many game seconds
  float GetFoodCountInScene(const NPCFollower& follwer) const;  // what it can reach; where the place feeds it, endless
  void RemoveFood(const NPCFollower& follwer, float time);
  static void NPCHungry(NPCFollower& npc);
  static void NPCFull(NPCFollower& npc);

  // --- giving the records their figures (npc_manager_placement.cpp)
  void clearNPCfollowing();         // who lives elsewhere
  void ClearNPCFollowingInScene();  // all who have a record
  Routine PlaceFollowers(bool nextDay);
  void LoadNPCToScene(bool nextDay);  // all of this, one after the other
  bool IsSpawnedNPC() const;          // the records of this scene have their figures
  static Ref<NPCCharacter> IsMultiplyNPC(std::string_view key) { return FindSceneNPCByNPCKey(key); }
  bool npcMustMultiple(std::string_view key) const;

  // --- spare: nobody calls these yet
  static Ref<NPCCharacter> FindResorcesSimpleNPCbyQuestKey(std::string_view questKey);
  static Ref<NPCCharacter> FindResorcesNPCbyQuestKey(std::string_view questKey);
  static Ref<NPCCharacter> FindSceneNPCbyNPCKey(std::string_view npcKey);
  static Ref<NPCQuestList> FindSceneNPCbyQuestKey(std::string_view key);
  static void RemoveNPCInSceneByUID(std::string_view uid);
  static void RemoveNPCByKey(std::string_view key);
  static void removeOnSceneNPCObjByUID(std::string_view uid);
  NPCFollower* GetNPCByUID(std::string_view uid) { return FindFollowNPCByUID(uid); }
  std::string GetStay(std::string_view npcKey) const;
  void SetSceneUID(std::string_view uid, std::string_view sceneuid);
  void RemoveFollowingNPC(std::string_view key) { RemoveFollowNPCByNPCKey(key); }
  bool canStay(std::string_view scene) const;
  static bool configHasNPC(std::string_view npckey, const Ref<LevelConfig>& config);

  void enabled() override;

 private:
  void takeOver(NPCFollower record);

  static bool isGrown(const NPCFollower& follower);
  static void fallSick(NPCFollower& follower, float time);
  static void produce(NPCFollower& follower, float time);
  void eat(NPCFollower& follower, float time);
  Routine removeFood(std::string uid, float time);

  Routine placingAnew(bool nextDay);
  void settleBridesForTheNight(bool sleepy);
  void place(const NPCFollower& record, Vec3 spot);

  Running placing_;
};
