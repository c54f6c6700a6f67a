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
  std::string EventActive, EventPara;
  float DelayShow = 1.5f, TimeCounter = 0;
};

// The story's table, on the game root.
class StoryLine : public Component {
 public:
  std::vector<StoryDialog> Storys;
  float TimeCounter = 0, DelayPlayDialog = 1, counterTmp = 0;
  std::vector<std::string> StoryWaiting;  // keys

  void ResetTimeStory() {
    for (StoryDialog& story : Storys) story.TimeCounter = 0;
  }
};

// Remembers which pieces of the story this character has seen.
class StoryLineManager : public Component {
 public:
  std::vector<std::string> StoryEnded, StoryPassed;
  Ref<StoryTrigger> CurrentStory;

  void StoryPassing(std::string_view key);
  void OnThingDoAction(Ref<Object> thing, std::string_view action);  // somebody used it
  void SaveStory();
  void LoadStory();
};

// Belongs to a story line and marks one of its pieces as seen.
class StoryTrigger : public Component {
 public:
  Ref<StoryLine> story;
  bool OnStart = true;
  float Delay = 1;
  std::string StoryKey;

  void GetActiveStory();
  void started() override;
};
