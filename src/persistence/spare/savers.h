#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class NPCCharacter;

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
