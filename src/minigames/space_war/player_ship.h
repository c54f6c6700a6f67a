#pragma once
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Body;
class BulletSpace;
class SpaceWarGamePlay;
class Sprite;

// The stars that tell the ship's level.
class LevelUp : public Component {
 public:
  std::vector<Ref<Object>> RankSprite;
  int32_t Level = 0;
  Ref<SpaceWarGamePlay> GamePlay;

  void showRank(int32_t level);

  void frame() override { showRank(Level); }
};

// The dreamer's bathtub. It goes where the stick says and shoots while "Hit" is held, faster as the game goes on.
class PlayerShip : public Component {
 public:
  Ref<SpaceWarGamePlay> GamePlay;
  Ref<Body> MyRig;
  Ref<Sprite> Renderer;
  float InzSpeed = 5, speed = 2;  // units a second: at the start, and now
  Ref<BulletSpace> Bullet, SpecialBullet;
  Ref<Object> MuzzleFX;
  Vec3 ShootOffset;
  Sound SoundShooting, SoundFly;
  float ShootDelay = 0.4f, Damage = 10;
  int32_t Level = 1;     // of the game
  bool Special = false;  // now and then a shot seeks its target
  Ref<::LevelUp> LevelUp;
  std::vector<Ref<Object>> WingTrails;

  void ResetGame();
  void OnHit(Color colour);
  void ApplySpeed(float value) { speed = value; }
  void ApplyPosition(Vec3 position);
  void Move(Vec3 way) { targetPosition += way; }

  void enabled() override;
  void frame() override;
  void touchBegan(const Touch& touch) override { touching(touch); }
  void touching(const Touch& touch) override;

 private:
  void load();
  void obey();
  void shoot();
  void fire(const Ref<BulletSpace>& kind, Vec3 from, float damage, float life);
  Routine hideWings(float sec);

  float shootingTimeTmp = 0, specialCooldown = 0, firstDamage_ = 10;
  bool readyShoot = false, press = false;
  Vec3 targetPosition;
  Color myColor;
};

// Gives the pilot the player's looks.
class PlayerHead : public Component {
 public:
  std::vector<Ref<Sprite>> Parts;  // face, eyes, hair
  int32_t Face = 0, Eye = 0, Hair = 0;

  void enabled() override;
  void frame() override;
};
