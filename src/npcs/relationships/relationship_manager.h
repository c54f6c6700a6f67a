#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

// How close the player is to one of the people.
struct RelationShip {
  std::string NPCKey;
  int Level = 1, LevelMax = 0;
  float Exp = 0, ExpMax = 0;
  bool IsPet = false;
};

// What a level of closeness is called.
struct RelationPreset {
  std::string Name, NameENG;
  int Level = 0;
};

// The player's friendships.
class RelationshipManager : public Component {
 public:
  std::vector<RelationShip> Relationships;
  float LevelExpMult = 10;
  std::vector<RelationPreset> Presets, PresetsPet;

  int GetRelationLevel(std::string_view key) const {  // -1 for strangers
    for (const RelationShip& r : Relationships)
      if (r.NPCKey == key) return r.Level;
    return -1;
  }

  std::string GetRelationshipData() const;  // kept with the character
  void LoadRelationShip(const std::string& source);
};
