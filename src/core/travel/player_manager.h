#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class PlayerCharacter;
class SideScrollCamera;
class TeleportOnPress;

inline constexpr int kMeatlessMonth = 9;  // October, as the timer counts

// How much the character likes an item.
struct LikedItemInstance {
  std::string ItemKey;
  float LikeScore = 0;
};

// What lasts of the played character from scene to scene: who it is, what has happened to it, where it has been. It
// makes the player in each scene, and runs travel and the saving and restoring of a whole game.
class PlayerManager : public Component {
 public:
  Ref<PlayerCharacter> CharacterObject;  // the template
  Ref<PlayerCharacter> Player;           // of this scene; none in scenes without one and while a scene loads
  std::vector<LikedItemInstance> LikedItems;
  bool LikedItemsIsLoaded = false;
  Ref<SideScrollCamera> SSCamera;
  std::string PlayerUID;
  Sound LevelUpSound, JobLevelUpSound;
  std::vector<std::string> Reached, Evented, MeatEated;
  bool respawned = false;
  std::vector<std::string> WeddingText;  // English, Thai
  Ref<Object> LevelUpFx;
  bool ByWarpSkill = false, newStart = false;
  std::string UIDPlayed;
  std::vector<std::string> ItemBeforeBox;
  bool loaded = false;  // the event flags belong to this character
  float deadCooldown = 0;
  Vec3 playerMustStay;
  bool SleepRespawn = false;
  float timeDuration = 0;
  float TimeWaiting = 0.05f;

  // --- what has happened (player_manager.cpp)
  bool IsEvented(std::string_view key) const;
  void SetEvented(std::string_view evented);
  void RemoveEvented(std::string_view evented);
  void SaveEvent();
  void LoadEvent();
  void ReachedMap(std::string_view key);
  bool IsReached(std::string_view map) const;  // in any letters' case
  void RemoveReached(std::string_view map);
  void ResetToHome();
  void SaveOldHome() {}
  void AddEatMeat(std::string_view key);
  int MeatEatedCount() const { return static_cast<int>(MeatEated.size()); }
  void StartJay() { MeatEated.clear(); }
  void PlayLevelUPSound();
  void PlayJobLevelUPSound();
  void Wedding();
  bool IsFirstPlay(std::string_view uid);
  void RestoreSaveEquip();

  // --- travel (player_manager_travel.cpp)
  void Teleport(std::string_view sceneName, float timetralvel, std::string_view sceneKey);
  void Teleport(std::string_view sceneName, std::string_view sceneUID) { Teleport(sceneName, 0, sceneUID); }
  void ChangeScene(std::string_view sceneName, float timetravel, std::string_view sceneKey);
  void Teleporting(Ref<TeleportOnPress> teleport);
  void SetOff(Routine way);  // begins a journey under the cover, which falls again if the way leads nowhere
  bool IsTravelling() const { return isTravelling_; }
  void EnterGame();
  void Respawn();
  static constexpr float kWayHome = 30;  // game seconds, for whoever has died
  void StartLoadScene(const std::string& scenename);
  void LevelWasLoaded(const std::string& scenename);
  void SpawnPlayer();
  void SpawnCamera();
  Vec3 SpawningPoint();

  // --- saving (player_manager_save.cpp)
  void SaveGame();
  bool IsGameSaved() const { return !saveStep_; }            // all of it has been taken: a journey may go on
  bool IsSavedGame() const { return !saving_.IsRunning(); }  // ... and the player knows
  void SaveGameToCloud();
  void SaveAtOnce();  // in one go: the character is about to go
  bool CanSaveAtOnce() const;
  void SaveOnlyInventory();
  void SaveAllInventory();
  void SaveAllInventoryAndEnvironment();
  void SavePlayerAppearance();

  // --- restoring (player_manager_restore.cpp)
  void OpenPlace(const std::string& scene);  // nothing of it exists yet
  void LoadSaveGame();
  bool IsPlayable() const;  // the player's screen is back
  void RestartGame();

  void started() override;
  void frame() override;
  void appPaused(bool paused) override;
  void appQuitting() override { SaveAtOnce(); }

 private:
  void followPlayer();
  void skipFirstDay();
  void watchDeath();

  Routine settingOff(Routine way);
  void stay();  // nobody leaves after all
  Routine changeScene(std::string scene, float time, std::string key);
  void arrive();
  void faceTheRightWay();
  void putAtArrival();
  void catchFalling();
  void holdAfterPlacement();
  void holdAfterWaking();

  Task<bool> takeSaveSteps();
  void takeSaveStep(int step);
  void takeAllSaveSteps();
  Routine saving();
  Routine savingToCloud();
  Routine keepDeath();
  bool canGoHome() const;  // fallen, but not for good
  void saveAsAtHome() const;
  void saveReached() const;

  void loadCharacter();
  Routine restoring();
  Routine takeRestoreSteps();
  void dressAfterBoxing();

  bool deathIsTold_ = false, isTravelling_ = false, isSettingOff_ = false, saveAgain_ = false;
  std::optional<int> saveStep_;  // the next one of a save that is under way
  Running saving_, restoring_;
};

// Marks where a player arrives who came through a door.
class PlayerSpawner : public Component {
 public:
  std::string DoorKey, SceneKey;
  bool Entering = false;
};

struct DoorKey {
  std::string SceneEnter, SceneKey;
};

// Whether the character that is played has lived through an event: "BUILDBOAT". Never while there is none.
bool HasHappened(std::string_view flag);
