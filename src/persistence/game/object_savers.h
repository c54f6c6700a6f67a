#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class CharacterSystem;
class Spawner;

// Small components that keep one piece of a scene for the played character, without a manager of their own.

// Remembers this scene as the one where the player slept.
class SaveSleepScene : public Component {
 public:
  void started() override;
};

// One number under a key of its own.
class ValueSaveObject : public Component {
 public:
  std::string Key;
  float Value = 0, ValueMax = 0;

  void SaveValue();
  void LoadValue();

 private:
  bool isRestored_ = false;
};

// Holds what a neighbour on the same object wants to have saved.
class CanSaveObj : public Component {
 public:
  std::string UID, Data;
};

// Which beings of a spawner are gone, and how many it has lost.
class SaveSpawning : public Component {
 public:
  Ref<Spawner> SpawningPoint;
  std::vector<Ref<CharacterSystem>> Characters;

  void ApplyOnSaveGame();
  void enabled() override;
  void disabled() override { ApplyOnSaveGame(); }

 private:
  void restoreCount();
  void removeGone();

  std::string place_;   // ends the keys: spawners don't share them
  int wholeCount_ = 0;  // how many the spawner may make in its whole life
  bool isKnown_ = false;
};
