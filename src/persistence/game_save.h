#pragma once
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "core/travel/player_manager.h"
#include "engine/objects/component.h"

class Bike;
class TutorialSicks;
class CharacterInventory;
class CharacterCrafter;
class CrafterSystem;
class GUIShortcutManager;
class PlayerAppearance;
class PlayerCharacter;

struct ItemDropSaved;

// A bike of the played character, wherever it stands.
struct BikeSaved {
  std::string UID;
  std::string SceneStay, SceneKey;  // empty while it is ridden
  Vec3 Position, Scale;
  bool Rided = false;
  std::string Key;  // its kind

  static auto Stored(auto& r) { return std::tie(r.UID, r.Rided, r.Position, r.SceneStay, r.Key, r.Scale, r.SceneKey); }
};

// What a full save of the played character writes, and how it is read again. PlayerManager tells when each part is due.
class GameSave : public Component {
 public:
  bool RemoveAllSave = false;  // developers' switch: everything is forgotten at the start
  std::string SuffixScene;
  std::vector<BikeSaved> BikeUID;
  Ref<TutorialSicks> tutorialSet;  // found at the first save, and kept while it is hidden

  // Whether the place still lacks something that it is to have. Whoever wants to save waits until it is there:
  // otherwise fresh, empty things would be written over the stored ones.
  bool IsRestoring() const;
  static Routine Restored();  // awaits it

  // Held by what brings its things piece by piece.
  class Unfinished {
   public:
    explicit Unfinished(GameSave& save) : save_(save) { save.unfinished_++; }
    ~Unfinished() {
      if (save_) save_->unfinished_--;
    }
    Unfinished(const Unfinished&) = delete;

   private:
    Ref<GameSave> save_;
  };

  // --- the player's record (game_save_player.cpp)
  void SavePlayer();
  void SaveRecord();  // who the player is and how, without the property
  void LoadPlayer();
  void LoadHealth();
  void saveCharacterStatus(PlayerCharacter& player);
  void loadCharacterStatus(PlayerCharacter& player);
  std::string getJobLine(int jobIndex) const;
  void applyJobLevelLine(std::string_view jobline, int jobIndex);
  void applyLevelJobindex(int jobIndex, int skillIndex, int level);
  void saveAppearance(Ref<PlayerAppearance> appear);
  void loadAppearance(Ref<PlayerAppearance> appear);
  std::vector<LikedItemInstance> likeItemsAll() const;
  static bool isPermadeathed(std::string_view permadeath, std::string_view uid);
  Routine UploadSaveToCloud();

  // --- what the player has (game_save_inventory.cpp)
  void RestoreLateComer(CharacterInventory& inventory);  // who is put up, or shown, after the load
  void RestoreLateComer(CrafterSystem& station);
  void saveInventory(Ref<CharacterInventory> inventory);
  void LoadInventory(Ref<CharacterInventory> inventory);
  void SaveAllInventory();
  void loadAllInventory();
  void saveAllCrafter();
  void LoadAllCrafter();
  void saveCrafter(Ref<CrafterSystem> crafter);
  void loadCrafter(Ref<CrafterSystem> crafter);
  static Routine onLoadPlayerCraft(Ref<CharacterCrafter> charcraft, std::string text);
  void SavePlayerCrafting();
  void saveShortcut(Ref<GUIShortcutManager> guiShortcut);
  void loadShortCut(Ref<GUIShortcutManager> guiShortcut, Ref<CharacterInventory> inventory);
  void savePlayerRelationship();
  void loadPlayerRelationship();
  void saveSuccess();
  void loadSuccess();
  void CountScores();  // those that only tell how things stand now

  // --- the scene (game_save_scene.cpp)
  void SaveProperty();  // bags, chests, stations, vehicles, the ground and what is placed, all of one moment
  void SaveScene();
  void SaveItemOnScene();
  void LoadItemOnScene();
  static bool KnowsItemsOnScene();  // what lies in this scene has been saved before
  static bool IsResumedHere();      // asked on arriving: the game ended in this scene, and what lay here comes back
  static bool StaysHere();          // neither leaves nor dies, when foreign ground takes its toll
  void SaveOjbectsFertilizer();
  void LoadOjbectsFertilizer();
  void LoadScene();
  void SaveSceneNPC();
  void SaveStatusNPC();
  void LoadStatusNPC();
  void SaveEnvironment();
  void LoadEnvironment();
  void savePlayerScene();
  std::string loadLastestPlayerScene() const;
  void ChangeObjectDataSaveByTAG(std::string_view TAG, int index, std::string_view datachange);
  void ChangeObjectSaveByTAG(std::string_view TAG, int index, std::string_view datachange);

  // --- bikes (game_save_bikes.cpp)
  void SaveBike();
  void LoadBike();
  void ReloadBike();
  void RemoveBike(std::string_view uid);
  void BikeRiding(std::string_view uid, bool ride);
  bool checkAlreadyBike(std::string_view uid) const;
  Ref<Bike> GetRealBike(std::string_view uid) const;
  const BikeSaved* SavedBike(std::string_view uid) const;  // for reading at once: the list changes
  bool checkHasBike(std::string_view uid) const { return SavedBike(uid); }
  void clearSameBike();
  static void flipBikeToTmpFace(Bike& bike);

  void started() override;
  void frame() override;

 private:
  void savePlayerRecord(PlayerCharacter& player);
  void saveBelongings();
  void saveCompletion();
  void forgetOtherCharacter();
  void loadLikedItems();
  void loadArrivalBySkill();
  void restore(CharacterInventory& inventory);
  void savePresentItems();
  void spawnPresentItems(const std::string& items);
  void spawnSavedItems(const std::string& items);
  bool spawnSavedItem(const ItemDropSaved& saved);
  void readBikes(std::string_view text);
  void spawnBikes();
  std::string bikeText() const;

  void spawnBike(Ref<Object> bikepref, const BikeSaved& saved);

  std::string recordOf_;            // whose record was read last
  std::vector<int> skillsAtFirst_;  // the level of each skill before anybody learns
  int unfinished_ = 0;
  bool savesAfterwards_ = false;  // somebody asked while the place was coming back
};
