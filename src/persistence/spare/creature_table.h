#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

// What the service tells of one kind of creature.
struct NPCData {
  std::string NPCKey, Name, NameEng;
  float HealthPoint = 0, Damage = 0, Defend = 0, DamageInfect = 0, EXPGive = 0, EXPJobGive = 0;
};

// The service's table of creatures, fetched once.
class AllCreatures : public Component {
 public:
  std::vector<NPCData> NPCS;
  bool loaded = false;

  const NPCData* GetData(std::string_view key) const;  // for reading at once
  void Reload() {}

  void frame() override;

 private:
  Routine RequestNPCData(std::string url);
};
