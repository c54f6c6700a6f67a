#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Body;

// Lets a tumbleweed go now and then.
class TumbleSpawner : public Component {
 public:
  Ref<Object> Tumble;         // template
  float SpawnRate = 0.5f;     // seconds until the next
  float SpawnRateMax = 0.5f;  // the pauses are from half of this to twice as long
  float XDirection = 1;
  float Speed = 3;  // from half of this to twice as much
  int SpawnMax = 10;
  std::vector<Ref<Object>> Spawned;

  void frame() override;

 private:
  void release();
  float timeTmp_ = 0;
};

// Rolls with the wind, shoves what lies in its way, and bursts on the player or a follower: the faster, the worse.
class Tumbleweed : public Component {
 public:
  Ref<Object> BreakFX;  // template
  Ref<TumbleSpawner> SpawberMe;
  Ref<Body> Rig;
  float Speed = 3;
  Vec2 Direction{1, 0};
  int Damage = 100;
  std::vector<Sound> BreakSound;
  float Force = 3;          // of its shove
  float VelocitySpeed = 0;  // hundredths of a unit a frame

  void started() override { lastPosition_ = object().Position(); }
  void frame() override;
  void physicsStep() override;
  void touchBegan(const Touch& touch) override;

 private:
  void burstOn(Object& victim);
  Vec3 lastPosition_;
  float rollingAt_ = 0;  // before the step: a touch is told when it has already bounced off
  bool hasBurst_ = false;
};
