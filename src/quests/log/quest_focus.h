#pragma once
#include <functional>
#include <string>
#include <vector>

#include "quests/log/quest_records.h"

class CharacterInventory;
class PlayerQuestsManager;

// Somebody in the scene, as far as the choice of a quest cares.
struct Bystander {
  std::string Key;
  float Distance = 0;      // from the player
  bool ShowsMark = false;  // a friend under the mark of a quest giver
  bool IsAimedAt = false;  // a friend under the marker of what a quest needs
  Ref<CharacterInventory> Goods;
};

// Chooses the running quest that is most useful to follow here and now: one that somebody near can take, else one whose
// next step lies in this place, else the one that was followed, else any whose people are about.
struct QuestFocus {
  const PlayerQuestsManager& Quests;
  std::vector<Bystander> People;
  std::function<bool(const std::string& npcKey)> IsAbout;  // within their hours
  std::function<bool(const std::string& key)> IsOnMapHere;

  QuestRef Choose() const;  // none while no quest runs

 private:
  using Candidates = std::vector<QuestSuccessDistance>;
  bool isAnyReturned() const;
  Candidates takenByMarked() const;
  Candidates awaitingMarked() const;
  Candidates awaitingAimedAt() const;
  QuestRef getLastQuestSuccess() const;
  QuestRef nextStepHere(bool& isBlocked) const;
  QuestRef anyWithPeopleAbout(bool isBlocked) const;
};
