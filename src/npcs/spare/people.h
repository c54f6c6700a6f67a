#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

class NPCCharacter;

// Asks its object for a dialog as soon as it starts.
class NPCDialogTrigger : public Component {
 public:
  void started() override;
};

// Keys of those who are wanted here.
class MustHaveNPC : public Component {
 public:
  std::vector<std::string> NPCKey;

  bool MustHaveKey(const std::vector<std::string>& npcAll) const;
  bool MustHave(const std::vector<Ref<NPCCharacter>>& npcAll) const;
  bool IsHave(std::string_view key) const;
};

// Takes the health from what the scene's save kept for this figure.
class UseSavedData : public Component {
 public:
  void SavedData() {}
  void started() override;
};

// A mark without behaviour.
class UpdateFollowerList : public Component {};
