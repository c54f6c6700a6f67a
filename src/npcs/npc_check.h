#pragma once
#include <map>
#include <string>
#include <string_view>

class NPCCharacter;
class NPCManager;
class Object;

// What records and saves silently rely on, for the data check. Beings that break it would load, and then share one
// record, one weapon or one health, or leave a wedding or a trip undone.
class NPCInspection {
 public:
  explicit NPCInspection(const NPCManager& registry) : registry_(registry) {}
  void Of(const Object& top, const std::string& file);

 private:
  void ofIdentity(const NPCCharacter& npc);
  void ofServices(const NPCCharacter& npc) const;
  void claim(const std::string& name, const std::string& owner, std::string_view field);
  void demand(bool holds, std::string_view name, std::string_view field, std::string_view rule) const;

  const NPCManager& registry_;
  std::string file_;
  std::map<std::string, std::string> owners_;  // of identities and save keys
};
