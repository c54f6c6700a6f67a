#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

struct AbilityInstance {
  std::string AbilityKey;
  float Level = 1;
};

// What a character is able to do, by key and level.
class CharacterAbility : public Component {
 public:
  std::vector<AbilityInstance> AbilityHas, StarterAbility;

  void AddAbility(const AbilityInstance& ability);  // unless it is there
  void AddNewAbility(const std::string& key);
  bool IsAbilityHas(const std::string& key) const;
  const AbilityInstance* GetAbility(const std::string& key) const;

  std::string GetSaveData() const;  // "FLY|1,SWIM|2.5,", and "," when there are none
  // An empty text was never saved: what a new character starts with stays.
  void ReadSaveData(const std::string& save);

  void started() override;
};
