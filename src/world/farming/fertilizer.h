#pragma once
#include <cstdint>
#include <string>

#include "engine/objects/component.h"

class Particles;
class Plant;

// Lets the plant beside it be fertilized: for a while it grows and bears faster, and the ground under it glitters.
class CanReceiveFertilizer : public Component {
 public:
  bool Enabled = false;
  std::string UID;  // where it stands
  Vec3 Offset;      // of the glitter, from the ground
  Ref<Plant> MyPlant;
  int64_t TimeSet = 0;              // the game time when it was given...
  float FertilizerLifeTime = 3000;  // ... and how long from then a load still counts it
  float Duration = 0;               // runs down in play
  float PointValue = 0;             // its strength

  void Receiving(float value);
  void ApplyFartilizer();
  void OnSaveFartilizer();
  void OnLoadFartilizer();

  void started() override;
  void frame() override;
  void destroyed() override { endGlitter(); }

 private:
  std::string saveKey() const;
  void beginGlitter();
  void endGlitter();

  Ref<Particles> spawnedFX_;
};
