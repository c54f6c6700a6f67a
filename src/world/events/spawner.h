#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"

class NPCCharacter;
struct NPCQuestInstance;

// Fills a scene with creatures, a few at a time, anywhere across its width (the object's x scale). Those that a running
// quest needs come more often.
class Spawner : public Component {
 public:
  std::vector<Ref<Object>> Spawn;  // templates
  bool SpawnOnStart = false, SpawnJustOne = false;
  int SpawnNum = 1;       // at a time
  int MaxSpawn = 10;      // alive together
  int SpawnCountMax = 0;  // over its whole life; 0: any number
  float Cooldown = 60, CooldownMin = 1, CooldownMax = 3;
  float Level = 0, SpawnedAddLevel = 0;  // seconds off the cooldown, and how many more with each creature
  bool SpawnOnGround = true;
  float SpawnOnGroundHeight = 0;
  bool PlayerAlwaysTarget = false;
  Ref<Object> FirstTarget;
  std::string StartMethod, StartParameter;  // a message for each new creature
  Color GizMosSkyColor{0, 1, 1}, GizMosGroundColor{0, 1, 0};

  std::vector<Ref<Object>> Spawnedalive;
  std::vector<Ref<NPCCharacter>> NPCSpawn;  // of each template
  std::vector<float> SpawnRate;
  int SpawnedCount = 0, KilledCount = 0;

  void Spawning();
  Ref<Object> GetSpawnObject();
  void OjectiveKillNeeded();
  Vec3 FindGround(Vec3 position, bool drawTri) const;
  Vec3 FindAbove(Vec3 position) const;
  void DrawTriagleGizmos(Vec3, Color) const {}  // only an editor would show it

  void enabled() override;
  void started() override;
  void frame() override;

 private:
  friend class SpawnByQuestNeed;
  bool isSpawnNeed(std::string_view key) const;
  bool isSpent() const { return SpawnJustOne && SpawnedCount > 0; }
  Vec3 placeFor(const Object& kind) const;
  void bringForth(const Ref<Object>& kind);
  void giveFirstTarget(const Object& creature) const;

  float timeCounter = 0;
  std::string latestSpawnName;
};

// When the scene begins, its spawner brings creatures at once for each running quest that hunts one of them.
class SpawnByQuestNeed : public Component {
 public:
  Ref<Spawner> Spawn;

  bool haveNeed(const NPCQuestInstance& quest) const;
  void started() override;

 private:
  Routine spawnForQuests();
};

// Now and then the lady of luck is here.
class RedSpawner : public Component {
 public:
  float SpawnChance = 0.1f, SizeY = 10;

  void spawnRed();
  void started() override;
};
