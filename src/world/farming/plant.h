#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "characters/damage/damage_manager.h"
#include "quests/log/quest_marker.h"

class CanReceiveFertilizer;
class InteractiveTrigger;
class ItemData;
class PlantHole;
class Sprite;

// A crop, bush or fruit tree. While it has water it grows through its stages, and then bears fruit, which is picked one
// at a time. It lives by game seconds, in longer steps where the player is far; time spent in another scene is added
// when its text comes back.
//
// Its sources: this one's namesake (growing, remembering) and _harvest (fruit).
class Plant : public DamageManager {
 public:
  // --- growing, in steps
  float GrowTime = 0, GrowTimeMax = 10;
  int64_t SpawnTime = 0, SpawnTimeMax = 60;             // from fruit to fruit
  float ActualGlowTimeMax = 1, ActualSpawnTimeMax = 1;  // after the farmer's discount
  float Water = 0, WaterMax = 10, WaterUsage = 0.1f;
  float waterFactor = 0, growFactor = 0;        // shares of full and of grown
  float BonusGrowTime = 0, BonusSpawnTime = 0;  // a step, from fertilizer
  float BonusValue = 0;                         // to both, from a sprinkler
  int64_t TimePassedFromSave = 0;
  Ref<CanReceiveFertilizer> Fertilizer;
  Ref<PlantHole> Hole;

  // --- what it gives
  Ref<ItemData> Fruit, Seed;  // the seed drops with every harvest
  int32_t DropFruitNum = 1, DropSeedNum = 1;
  int32_t FruitCount = 0, FruitCountMax = 4;
  float EXPGive = 0, JobEXPGive = 0;  // to who picks a fruit
  bool HavestAndDead = false;         // gives one harvest
  Ref<Object> Droper;

  // --- how it looks
  std::vector<Ref<Sprite>> RendererGrow;  // its stages
  int32_t MustShowIndex = 0;
  bool ScalingGrow = true;
  Color DryColor;       // the tint of a plant with all the water it wants; a thirsty one shows its pictures as they are
  Ref<Object> Product;  // template of a fruit...
  std::vector<Ref<Object>> Spawner;  // ... that hangs at one of these
  Ref<Object> RootSpawner;           // ... or at one of its children
  Vec2 RotationRandom{-10, 100};
  Ref<Sprite> ProductionRenderer;
  Ref<InteractiveTrigger> InteractiveHavest;
  Vec3 AimOffset{0, 2, 0};
  Ref<Object> OwnerGameObject;

  void Watering(int32_t) { GetWet(); }
  void GetWet();
  void Wetting();
  bool CanWet() const;            // a sprinkler with water reaches it
  void TimePassed(int64_t time);  // at once: a journey or a night
  void LifetimeUpdate(int64_t sec);
  void ApplyData(const std::string& data);
  void PrepareData();
  Vec2 ToScreen(Vec3) const;

  void Havesting(Ref<Object> harvester);
  void OnDead();
  using DamageManager::Dead;
  void Dead() { Dead(false); }

  void created() override;
  void enabled() override;
  void started() override;
  void frame() override;

 private:
  float ownPace_ = 1;  // without what sprinklers and fertilizer add

  void growAlone(int64_t time);
  void settle(int64_t time);
  int32_t lastStage() const { return static_cast<int32_t>(RendererGrow.size()) - 1; }
  bool countToStep();
  void catchUp();
  void workOutTimes();
  void updateGrowGraphics();
  void bearFruit(float steps);
  void tintStages();
  void showThirst();
  Routine drinkLater();

  // --- plant_harvest.cpp
  void offerHarvest();
  void FruitGraphicUpdate();
  Ref<Object> firstFruit() const;
  void takeOff(const Ref<Object>& fruit);
  void pickFruit(const Ref<Object>& harvester);
  int32_t rollFruitNumber() const;
  static void drop(const Ref<ItemData>& item, int32_t num, Vec3 place);

  std::vector<Vec3> scaleMaxTmp_;  // of the stages, fully grown
  Ref<Object> emotion_;
  QuestMarker aimMe;
  int32_t spawnedFruit_ = 0;
  float updateCount_ = 0, timeUpdateTmp_ = 0;
  float passed_ = 0;   // game seconds that are still to be lived
  float ripened_ = 0;  // the part of a second that its fruit has yet to count
  bool firstRain_ = false;
};
