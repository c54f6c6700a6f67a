#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "quests/log/quest_records.h"

class StoryTrigger;

// One piece of the story: what is said, and what must be true for so long before it is.
struct StoryDialog {
  std::string StoryKey;
  std::vector<NPCDialog> Dialogs;
  std::string EventActive, EventPara;  // "map" and "village"; the words stand in story_conditions.cpp
  float DelayShow = 1.5f, TimeCounter = 0;

  NPCDialog* GetNPCDialog(std::string_view id);
  bool IsDue() const;
  bool HasKnownCondition() const;
};

// The story's table, on the game root. It watches for the moment of each piece, lets it wait until no window is open,
// and keeps showing it until it was read to its end. The newest comes first.
class StoryLine : public Component {
 public:
  std::vector<StoryDialog> Storys;
  float TimeCounter = 0, DelayPlayDialog = 1, counterTmp = 0;
  std::vector<std::string> StoryWaiting;  // keys

  bool IsStory(std::string_view dialogID);
  bool isStoryDialog(std::string_view key) { return GetStory(key); }
  StoryDialog* GetStory();  // the first that is still to come
  StoryDialog* GetStory(std::string_view key);
  std::vector<NPCDialog>* GetNPCDialog(std::string_view key);

  void AddStoryToWaiting(const StoryDialog& story);
  void PlayWaitingDialog();
  void OpenDialog(const StoryDialog* story);
  void RemoveWaiting(const std::string& key);
  void ClearStoryWaiting();  // what wasn't read comes again at its next moment
  void ResetTimeStory();
  void OnStartGame();

  void frame() override;

 private:
  void watchConditions();
};

// Remembers which pieces of the story this character has seen.
class StoryLineManager : public Component {
 public:
  std::vector<std::string> StoryEnded, StoryPassed;
  Ref<StoryTrigger> CurrentStory;
  int CreatedStoryCount = 0;
  std::string latestStory;  // of the page that was read last
  bool IsReady = false;

  bool IsStoryPassed(std::string_view key) const;
  void StoryPassing(std::string_view key);
  bool IsStoryEnded(std::string_view key) const;
  void SetLatestStory(std::string_view key) { latestStory = key; }
  void EndedLatestStory() { StoryEnded.push_back(latestStory); }
  void SpeakUp();  // for walks: see unasked.h
  void ResetStory();
  int StoryCount() { return ++CreatedStoryCount; }
  std::string GetPassedStoryKey() const;
  void OnThingDoAction(Ref<Object> thing, std::string_view action);  // somebody used it
  void UpdateStory();
  void SaveStory();
  void LoadStory();
};

// Belongs to a story line and marks one of its pieces as seen, without showing it.
class StoryTrigger : public Component {
 public:
  Ref<StoryLine> story;
  bool OnStart = true;
  float Delay = 1;
  std::string StoryKey;

  void GetActiveStory();
  void started() override;
};
