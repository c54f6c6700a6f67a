#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/clock/timers.h"
#include "engine/sound/sound.h"
#include "world/placed/object_placed.h"

class InteractiveTrigger;
class Plant;

bool IsRainFalling();  // here, out of a sky

// A well, pond or tank. It fills the player's can, and itself again by and by; rain fills it at once.
class WellObject : public Component {
 public:
  std::string ReceiverCallback = "FillWater";  // told to the player
  float Water = 10, WaterMax = 10;
  float RegenRate = 0.1f;  // a second
  bool Opened = true;      // for a pump's water
  bool InfinityWater = true;
  bool IsWaterSource = false, IsCompleted = false;  // with both it supplies sprinklers
  bool IsBuild = false;
  Ref<InteractiveTrigger> Interactive;
  std::vector<Sound> WellSoundFx;
  Ref<Object> DryLook;

  void FillingWater();
  void OpenValve() { Opened = !Opened; }
  void BuildedCompleted();
  void LifetimeUpdate(float time);
  void ApplyData(const std::string& data);
  void PrepareData();
  std::string State() const;  // what it remembers

  void started() override;
  void frame() override;

 private:
  SecondTick tick_;
};

// Pushes water into the open wells of its scene.
class ObjectPumpWater : public Component {
 public:
  std::string TankTAG;
  float WaterAdd = 1;  // a second, for all of them together
  std::vector<Ref<WellObject>> WaterSources;

  bool FindWaterSource();
  void UpdatePlaced() { FindWaterSource(); }
  void StartData(const std::string& data);
  void PrepareData();
  void LifetimeUpdate(float timepassed, bool updatebytotal = false);

  void started() override { FindWaterSource(); }
  void frame() override;

 private:
  SecondTick tick_;
};

// Keeps the plants around it watered once a tank has been built, and in the morning makes them grow faster.
class ObjectSprinker : public ObjectPlaced {
 public:
  float Distance = 0;
  float StartTime = 0.2f, EndTime = 0.45f;  // shares of the day
  float BonusValue = 0;                     // takes the place of the plants' own
  bool CanActivated = false;                // it has seen a tank
  bool IsActivated = false;                 // it sprays
  Ref<Object> WaringFX;

  static bool AnyWaters(Vec2 place);
  void Pullout();  // asks first where nothing comes back
  void OnDead();
  void DirectFindPlantsAround();
  void findPlantAround();

  void started() override { Run(setupWarning()); }
  void frame() override;

 private:
  Routine setupWarning();
  void pullOut();
  void listPlants();
  void lookForTank();

  std::optional<std::vector<Ref<Plant>>> plants_;  // in reach; listed anew each morning
  bool missedTank_ = false;
};
