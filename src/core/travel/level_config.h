#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"

class LevelFog;

// One variant of a scene.
struct LevelElement {
  Ref<Object> LevelObject;
  int MinionDropLimited = 1;
  Color LightStyle;
};

// What a scene allows and how it feels: rain, planting, bikes, music by day and night, a hazard that the right clothes
// keep off. Every playable scene has exactly one; the present one is Quorvel.SceneConfig.
class LevelConfig : public Component {
 public:
  Ref<Object> RuinPointR, RuinPointL;  // between them ruins may appear
  float SpawnRuinRate = 0.2f;
  Ref<Object> SpawnRuinParrent;
  bool CanUseSkill = true, CanWarp = true, HasPlayer = true;
  Ref<Object> FootStepFX;
  bool NoLight = false;                // dark at any hour
  bool IsParrentItemToGround = false;  // the ground can move: what lies on it goes with it
  int MaximumItemsSaved = 20;
  bool IsCannotUseItem = false;
  Ref<Object> terrain;
  std::vector<Ref<Object>> meshCollider;
  std::string DefaultPhysic, WetPhysic;
  std::string LevelName, SceneKey;
  int Level = 0;
  bool CanRain = true, CanRandomSavePlaced = false, CanSpawn = false, IsOwned = false;
  float NotOwnSaveItemRate = 0.4f;
  std::optional<bool> KeepsDrops;  // on foreign ground, once that is drawn
  bool CanPlant = false, CanDig = false, CanSaveItem = false;
  bool CanBuild = false, CanBuildHome = false, Bulided = false, IsOnIsland = false;
  Color ColorStyle;
  bool HasSky = true, WarZone = false;
  int NeedDataEffect = 0;  // the hazard: the effect code that protects, 0 for no hazard
  float DamageEffect = 0.2f;
  float GravitiyScale = 3;
  float DelayDataEffect = 3, DamageEffectDelay = 1;
  bool hasPet = true, HasFollower = true;
  int MinionDropLimited = 0;
  std::vector<std::string> AvailableFood;
  std::vector<LevelElement> LevelElements;
  int BGMIndex = 0;
  int BGMNightIndex = -1;  // -1: as by day
  bool HasBike = true, HasChickenCall = false;
  std::vector<std::string> NPCS, FoodsTag, SceneUIDPossible;
  std::string SceneName, ParrentScene;
  bool IsFarm = false, IsUnderWater = false, Isvillage = false;
  Ref<Object> BallonSkill;
  std::vector<Ref<LevelFog>> SceneFogs;

  bool HasNPC(std::string_view key) const;
  std::string GetCanSpawnSceneKey() const;
  bool IsCanEatinScene(std::string_view foodTag) const;
  void AddSceneUID(std::string_view uid);
  bool IsCanSpawnPet(std::string_view sceneName, std::string_view uidScene) const;
  bool CanFoundFood(const std::vector<std::string>& foods) const;
  void applyFootStepFX();
  void SetWet(bool) {}  // wet ground carries as dry ground does
  void ShowBallonSkill();
  void SetupLevel(int level);

  void enabled() override;
  void started() override;
  void frame() override;

 private:
  void findMissingParts();
  void playMusic();
  void applyHazard();
  Routine announceName();
  Routine recordReached();
  Routine removeSurplusNPCs();

  float delayCounterTmp_ = 0, delayDamageTmp_ = 0;
  int songIndex_ = 0;  // 1 day, 2 night
};
