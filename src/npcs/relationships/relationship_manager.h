#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

class NPCCharacter;

// How close the player is to one of the people.
struct RelationShip {
  std::string NPCKey;
  int Level = 1, LevelMax = 0;
  float Exp = 0, ExpMax = 0;  // within the level
  bool IsPet = false;
};

// What a level of closeness is called.
struct RelationPreset {
  std::string Name, NameENG;
  int Level = 0;
};

// The player's friendships: a level with experience for each key. Talks, gifts and quests raise them, and levels open
// options and the help of companions. A pointer to a record holds until the list changes.
class RelationshipManager : public Component {
 public:
  std::vector<RelationShip> Relationships;
  float LevelExpMult = 10;  // level n takes n times this
  std::vector<RelationPreset> Presets, PresetsPet;

  int GetRelationLevel(std::string_view key) const;  // -1 for strangers
  RelationShip* GetRelationship(std::string_view key);
  bool IsRelationExist(std::string_view key) const;
  bool alreadyHas(std::string_view key) const { return IsRelationExist(key); }
  const RelationPreset* GetPreset(std::string_view key);
  std::string GetLevelName(int level) const;
  void SortRelationshipMaxFirst();
  static bool SortByScore(const RelationShip& one, const RelationShip& other) { return one.Level > other.Level; }

  void AddRelationShip(Ref<NPCCharacter> npc, float exp, bool show);
  void SetRelationShip(std::string_view key, int level);
  void SetRelationShipNoOver(std::string_view key, int level);  // for strangers only
  void changeKey(std::string_view targetKey, std::string_view changeTo);
  void SetMaximumRelationship();
  void UpdateExp();

  std::string GetRelationshipData() const;  // kept with the character
  void LoadRelationShip(const std::string& source);

  void frame() override { UpdateExp(); }

 private:
  std::string storedKey(std::string_view key);
  void setLevel(RelationShip& record, int level) const;
};
