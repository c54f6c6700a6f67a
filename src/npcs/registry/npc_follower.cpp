#include "npcs/registry/npc_follower.h"

#include "core/ext/record.h"

std::string NPCFollower::Text() const {
  NPCFollower saved = *this;  // a pet's name is whatever the player typed
  std::erase_if(saved.Name, [](unsigned char c) { return c < ' ' || c == ',' || c == '&' || c == '|' || c == '*'; });
  return Record::Write(Stored(saved), ',');
}

NPCFollower NPCFollower::FromText(std::string_view text) { return Record(text).As<NPCFollower>(); }
