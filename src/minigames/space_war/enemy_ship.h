#pragma once
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

class Body;
class EnemyBullet;
class FXTextUp;
class Particles;
class SpaceWarGamePlay;
class Sprite;

// Whatever comes against the dreamer. The game's level at its birth decides how fast it flies, whether it shoots, and
// whether it steers toward the player.
class EnemyShip : public Component {
 public:
  int32_t Type = 0;  // 1: counts as a kill
  Ref<SpaceWarGamePlay> GamePlay;
  float Level = 1;

  // --- flying
  Ref<Body> MyRig;
  Vec3 Direction{-1, 0, 0};
  bool RandomDirection = false;
  float SpeedMin = 1, SpeedMax = 3;
  Vec2 RandomScale{1, 1};  // least and most
  float RotaionSpeed = 0;  // degrees a second
  float DistanStay = 5;    // so far from where it began it is gone
  bool HasForce = false;   // hits press it instead of knocking it

  // --- fighting
  float HP = 20;
  bool HPByScale = false;
  float Damage = 10;  // to whoever rams it
  int32_t ScorePlus = 1;
  Ref<EnemyBullet> Bullet;
  float ShootingDelay = 1, ShootingRate = 0.5f;
  float StartShootingLevel = 5, StartAimLevel = 5;
  bool Aim = false;

  // --- seen and heard
  Ref<Sprite> Renderer;
  Ref<FXTextUp> FXTextPopUp;
  Ref<Particles> FXFollow;
  Ref<Object> FX, Driver;  // what is left of it: a puff, and its pilot
  bool FXSizeFromScale = false;
  std::vector<Sound> SFXHit, SFXExplosion, ShootingSFXs;
  float VolumeMult = 1;

  void ApplyDamage(float damage);
  void ApplyColor(Color colour) { myColor = colour; }
  void Shoot();
  void dead();
  void JustRemove() { object().Destroy(); }

  void enabled() override;
  void frame() override;
  void disabled() override;
  void touchBegan(const Touch& touch) override;

 private:
  void setOff();
  bool facesPlayer() const;
  void shootInTime();
  void steer();
  void throwOutPilot() const;

  float hp = 0, currentSpeed = 0, shootingTmp = 0, yToGo = 0;
  bool aim = false, updateted = false;
  Vec3 startPosition, myScale;
  Color myColor;
  Ref<Object> player;
};

// A pilot without a ship. Every hit is worth a point or two, and leaves him dizzier.
class AlienDriver : public Component {
 public:
  Ref<Body> MyRig;
  Ref<FXTextUp> TextPop;
  std::vector<Picture> DriverSprites;
  Ref<Sprite> DriverRenderer;
  Ref<Object> BloodFX;
  std::vector<Sound> HittedSFXs;

  void ApplyDamage(float);
  void applySprite();

  void started() override;

 private:
  int32_t indexDead = 0;
  Ref<SpaceWarGamePlay> gamePlay;
};

// Sends enemies in waves, anywhere within its vertical scale above and below itself.
class SpaceEnemySpawner : public Component {
 public:
  std::vector<Ref<EnemyShip>> EnemyObjects;
  float TimeDelaySpawn = 0;
  int32_t NumSpawn = 1;
  float Level = 1;
  Ref<SpaceWarGamePlay> GamePlay;

  void frame() override;

 private:
  void spawnOne();

  float timeTmp = 0;  // since the last wave
};
