#pragma once
#include "skills/objects/skill_base.h"

class Particles;

// Drips puddles of hot oil where it is.
class OilSplashSpawner : public SkillBase {
 public:
  Ref<Object> FX, FXLoop;  // not under water
  Ref<Object> OilObject;
  float DelaySpawn = 0.5f;

  void started() override;
  void frame() override;

 private:
  void drip();

  float timeSpawnTmp = 0;
};

// A puddle. It scalds one of the enemies in it, twice a second.
class OilSplash : public SkillBase {
 public:
  Ref<Particles> Fx, FxUnderWater;  // when it scalds
  Ref<Object> FXDry, FXWet;
  Ref<Particles> PSDry, PSUnderWater;  // all the time
  Vec3 Offset;
  float OilDuration = 3;

  void started() override;
  void frame() override;
  void touchBegan(const Touch& touch) override { touching(touch); }
  void touching(const Touch& touch) override;

 private:
  float delayDamage = 0;
};
