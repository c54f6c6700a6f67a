#pragma once
#include <limits>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Body;
class SpaceWarGamePlay;

// A shot of the player's ship. The straight one drifts up or down and tumbles away once it has hit; the homing one
// picks one enemy and stays with it.
class BulletSpace : public Component {
 public:
  int32_t Type = 0;  // 0 straight, 1 homing
  float Damage = 10, Speed = 3;
  float Aim = 3;  // the fastest drift
  Ref<Body> MyRig;
  bool Actived = true;  // it can still hit
  Ref<Object> FX, Shooter;
  std::vector<Sound> SFX;

  void enabled() override;
  void physicsStep() override;
  void touchBegan(const Touch& touch) override;

 private:
  Vec3 homingDirection();

  Vec3 positionToGo, targetVector{1, 0, 0};
  Vec3 dir;  // where it was a step ago
  float randomY = 0, closedTarget = std::numeric_limits<float>::max();
  bool choosedTarget = false;
  Ref<Object> selectedTarget;
};

// A shot at the player's ship.
class EnemyBullet : public Component {
 public:
  Ref<Body> MyRig;
  Vec3 Direction;
  float Speed = 10, Damage = 10;
  Ref<SpaceWarGamePlay> GamePlay;
  Ref<Object> FX;

  void ApplyDirection(Vec3 direction) { Direction = direction; }

  void enabled() override { position = object().Position(); }
  void physicsStep() override;
  void touchBegan(const Touch& touch) override;

 private:
  Vec3 position;
};
