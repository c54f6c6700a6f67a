#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class NPCCharacter;
class Particles;

// A cannon ball on its way, and the mark on the deck where it will land.
struct BulletShooted {
  float Delay = 1.5f;
  Vec3 ShootedPoint;
  Ref<Object> Aimer;
};

// The pirates' raid: their ship fires at the player and sends its crew over, one by one. When all are beaten the way
// home opens. Who is still to come and who stands on the deck is saved.
class PirateShip : public Component {
 public:
  bool Enabled = true;

  // --- the cannons
  std::vector<Ref<Object>> Barrels;
  Ref<Object> ShootingPoint;         // follows the player
  Ref<Object> Bullet, Aim, ShootFX;  // templates
  std::vector<Sound> ShootSFX;
  float ShootDelay = 0.6f, RandomRanged = 8;

  // --- the crew
  Ref<Object> PiratePerson, PirateRangedPerson;  // templates
  Ref<Object> Spawner;                           // where they board
  int PirateCount = 10;
  int SpawnCounter = 0;  // still to come
  float SpawnTimeDelay = 3;

  Ref<Object> OnBoatDoor;
  Ref<Particles> TeleportFX;

  void OnSaveGame() const;
  void PirateKilled() { --PirateCount; }
  void PirateJackKilled() {}

  void started() override;
  void frame() override;

 private:
  void raid();
  void spawnPirate(int index);
  void board(const Ref<Object>& pirate, float aside);
  void shooting();
  void landShots();

  std::vector<Ref<NPCCharacter>> crew;  // without those whom errands bring anew at each visit
  std::vector<BulletShooted> shootedDelay;
  float spawnTimeCounter = 0, shootCounter = 0;
};

// A cannon ball as it lands: it hurts whoever is near, but for the pirates.
class BulletCannon : public Component {
 public:
  float Damage = 300, Ranged = 3;
  std::vector<Ref<Object>> ExplosionFX;
  std::vector<Sound> ExplosionSFX;

  void created() override;
};
