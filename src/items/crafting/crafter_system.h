#pragma once
#include <string>

#include "engine/objects/component.h"

// A place where things are made: the player's own hands, a stove, a workbench, a smith who repairs. What waits there to
// be finished is kept with the character.
class CrafterSystem : public Component {
 public:
  std::string KeySuffix;        // its part of the save key
  bool ApplyKeySuffix = false;  // a placed station takes the key of its object
  bool IsRestored = false;      // its stored work has been read; until then it must not be saved

  virtual std::string GetCraftingData() const { return ""; }
  virtual void LoadCraftingData(const std::string& text);
  void ApplyKey(const std::string& key);
};

// A station where the player makes things.
class CharacterCrafter : public CrafterSystem {
 public:
  std::string CanCraft = "CAMPFIRE,SMALLTRAP,TRAP";  // the items whose making is known
};
