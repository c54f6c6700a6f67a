#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class OnBoatGamePlay;
class Spawner;

// The ghost ship's battle: wave after wave from one spawner, with a countdown between them. The wave is saved, and
// begins anew at the next visit.
class SpawnerWave : public Component {
 public:
  Ref<Spawner> SpawnerObject;
  Ref<OnBoatGamePlay> GamePlay;
  Ref<Object> Controllerable;  // the ship's wheel, for the winner
  int Level = 0, LevelMax = 20;
  float TimeNextWave = 3;
  bool Enabled = false;

  void ApplyOnSaveGame() const;

  void enabled() override;
  void frame() override;

 private:
  void nextWaveSpawned();
  void watchWave();
  void countDown();
  void successWave();
  static void drop(const std::string& key);

  bool aliveEnemy = false;
  float timeTmp = 0;  // since the last wave ended
};

// Scatters new chests over the deck for each wave.
class OnBoatGamePlay : public Component {
 public:
  Ref<Object> SpawnerPoint, FreeChestObject;
  Ref<SpawnerWave> Spawners;
  int SpawnNum = 5;
  std::vector<Ref<Object>> Chests;

  void SpawnChest();
  void ClearChest();
};
