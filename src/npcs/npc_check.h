#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/data/data_place.h"

class NPCCharacter;
class NPCManager;
class Object;

// What records and saves silently rely on, for the data check. Beings that break it would load, and then share one
// record, one weapon or one health, or leave a wedding or a trip undone.
class NPCInspection {
 public:
  explicit NPCInspection(const NPCManager& registry) : registry_(registry) {}
  void Of(const Object& top, const DataPlace& place);

 private:
  void ofIdentity(const NPCCharacter& npc);
  void inBothLanguages(const std::string& key, std::string_view field, const std::string& thai,
                       const std::string& english) const;
  void ofServices(const NPCCharacter& npc) const;
  void claim(const std::string& name, const std::string& owner, std::string_view field);

  const NPCManager& registry_;
  DataPlace place_;                            // of what is looked at now
  std::map<std::string, std::string> owners_;  // of identities and save keys
};
