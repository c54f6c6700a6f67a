#pragma once
#include <string>
#include <vector>

#include "core/clock/timers.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "items/pickups/drop_item.h"

class Particles;
class Sprite;

// A hole in the ground. Every stroke makes it deeper and may turn something up.
class DirtHole : public Component {
 public:
  float DigLevel = 0, DigLevelMax = 10;
  float LifeTime = 0, LifeTimeMax = 10;  // seconds since the last stroke or crop
  std::vector<DropItem> Drops;
  Vec3 DropOffset;

  Ref<Particles> FXDig;
  Color BloodColorSet{1, 0, 0, 1};  // of the earth that flies
  float DirtSplashSize = 2;
  Ref<Sprite> HoleTexture, DirtTexture;  // the first scratch, and the heap that grows...
  float HoleTextureSeeRate = 0.3f;       // ... from this share of the depth on
  std::vector<Picture> Dirts;            // the scratch is one of these

  void Dig(float dig);
  std::string PrepareData();
  void GetStart();
  void ApplyData(const std::string& data);

  void started() override;
  void frame() override;

 protected:
  virtual void checkAge() {}  // once, a moment after each text that it got

 private:
  void turnUp(const DropItem& row) const;
  void showDepth();

  Vec3 scaleTmp_{1, 1, 1};  // of the whole heap
  SecondTick tick_;
  bool usedCheck_ = true;
};

// A hole for a seed. It holds its plant and shows how wet that is; left empty, it closes again.
class PlantHole : public DirtHole {
 public:
  PlantHole() { DirtSplashSize = 3; }

  bool PermanenceHole = false;
  Ref<Object> Plant;
  Vec3 PlantOffset;
  float DistanceFromPlayer = 0;

  bool CheckPlantAround(Vec3 position);  // a plant that stands there becomes its own
  void CheckIsHadPlant();

  void started() override;
  void frame() override;

 private:
  void checkAge() override { CheckIsHadPlant(); }
  void holdPlant();
};
