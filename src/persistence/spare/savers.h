#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class CharacterSystem;
class NPCCharacter;
class Spawner;

// The health of one particular being.
class SaveHP : public Component {
 public:
  std::string Suffix;
  Ref<NPCCharacter> NPC;

  void ApplyOnSaveGame();
  void enabled() override;

 private:
  Routine load();

  std::string usedSuffix_;  // the key, once the health has been restored
};

// Which beings of a spawner are gone, and how many it has lost.
class SaveSpawning : public Component {
 public:
  Ref<Spawner> SpawningPoint;
  std::vector<Ref<CharacterSystem>> Characters;

  void enabled() override;
  void disabled() override;

 private:
  void restoreCount();
  void removeGone();

  std::string place_;   // ends the keys: spawners don't share them
  int wholeCount_ = 0;  // how many the spawner may make in its whole life
  bool isKnown_ = false;
};

struct NeedSaveObjects {
  Ref<Object> Target;
  std::string Method;
};

// Calls methods of other objects when the game is saved.
class NeedSaveObject : public Component {
 public:
  std::vector<NeedSaveObjects> ObjectForSave;

  void ApplyOnSaveGame();
};
