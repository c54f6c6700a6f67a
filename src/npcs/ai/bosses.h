#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class AIController;
class NPCCharacter;
class Sprite;
struct DamagePackage;

// The chief on his floating chair: he hovers under an arc of fire balls, and now and then raises an armour that gives
// half of each blow back.
class AlienBigBoss : public Component {
 public:
  Ref<Object> Eye1, Eye2;
  float Offset = 0;  // degrees by which the eyes' pictures look aside
  float WaveSpeed = 0.1f, Size = 0.1f;
  Ref<Object> FireBall;
  Ref<Sprite> Armor;
  Sound ArmorSFX;
  bool attackBack = true;  // the armour is up

  void OnHit(DamagePackage& dm);

  void enabled() override;
  void frame() override;
  void disabled() override;

 private:
  void raiseArmorByChance();
  void wearArmor();
  void watchPlayer();
  void hover();

  Vec3 positionOffset;
  std::vector<Ref<Object>> fires;
  float armorTmp = 0;
};

// Brings the chief, after a wait the first time and at once ever after, until he is beaten.
class BossSpawner : public Component {
 public:
  Ref<Object> Boss, FX;  // templates
  float SpawnTime = 3;
  Ref<Object> SpawnPoint, FXSpawnPoint;
  Ref<Object> Teleport, AlienSpawner;

  void spawn();

  void enabled() override { timeTmp = 0; }
  void frame() override;

 private:
  Ref<Object> boss;
  float timeTmp = 0;  // without a boss
};

// While the boss lives, nobody may believe him dead, and what belongs to him is there.
class BossDeadControl : public Component {
 public:
  Ref<Object> BossObj;

  void frame() override;
};

// Is hidden, or with Enable shown, once a kind of creature has been killed.
class DisableIfKilled : public Component {
 public:
  std::string NPCKey;
  bool OnUpdate = false, Enable = false;

  void CheckKilled();

  void created() override { CheckKilled(); }
  void frame() override;
};

// An elephant is wild only while the boss's buzzing lasts.
class ElephantControlAfterBossKilled : public Component {
 public:
  Ref<NPCCharacter> NPCBase;
  Ref<AIController> Ai;
  Ref<Object> Glove, EyeNormal, EyeAngry;
  std::vector<Sound> IdleSoundAfter;
  float IdleSoundDelayAfter = 20, ClamSpeed = 1.5f;

  void created() override;
  void frame() override;

 private:
  void calmDown();

  bool applyNoTarget = false;
};
