#pragma once
#include "skills/objects/skill_base.h"

class Particles;

// A charge that waits for the next press of its skill.
class HunterRemote : public Component {
 public:
  float EQPower = 0, EQDuration = 0;

  void ApplySkillValue(const SkilledValuesData& value) { skillValue = value; }
  void Activation(bool t);

 private:
  SkilledValuesData skillValue;
};

// A rocket: climbs, turns towards its target and bursts there, or when its time is up.
class Missile : public Component {
 public:
  std::optional<SkilledValuesData> SkillValue;  // it homes only while it has some
  float Speed = 3, RoationSpeed = 1;
  Ref<Object> Target;
  Ref<Object> FXObject;  // where it bursts
  Ref<Object> FX;        // its trail, and the particles of that
  std::vector<Ref<Particles>> FXs;
  std::vector<Sound> ExplosionSound;

  void ApplyTarget(Ref<Object> target, const SkilledValuesData& value);
  void Explosion();
  void Explosioned();  // without harm

  void started() override;
  void frame() override;

 private:
  void fly();
  bool hasStopped() const;

  SkilledValuesData skillValue;
  Vec3 targetToGo, lastPosition;
  float timeTmp = 0, frameCount = 0;  // of the flight, and since `lastPosition`
};

// Fires one rocket at each of the nearest enemies.
class HunterRocket : public SkillBase {
 public:
  std::string TargetTag = "Enemy";
  Ref<Missile> Rocket;
  int ShootNum = 1;

  void Shooting();
  void ShootRocket(Ref<Object> target);
  void started() override;
};
