#pragma once
#include <string>

#include "engine/objects/component.h"
#include "quests/achievements/achievement_system.h"
#include "quests/tutorials/tips.h"

class Label;
class NPCCharacter;

// For developers: tells the log when its object goes.
class OnDestroyChecker : public Component {
 public:
  void destroyed() override;
};

// For developers: a panel to try achievements with.
class DemoAchievement : public Component {
 public:
  Ref<Object> AchievementSystemObject;
  Ref<AchievementSystem> AchievementSystemInstance;
  Ref<Label> Language;

  void OpenAchievement() { Show(AchievementSystemObject, !IsShown(AchievementSystemObject)); }
  void AddAchievement();
  void RemoveAll();
  void ChangeLanguage();

  void started() override { Show(AchievementSystemObject, false); }
  void frame() override;
};

// Completes a quest by being there.
class AddSuccessQuest : public Component {
 public:
  std::string QuestKey;
  bool SaveQuest = false;
  void started() override;

 private:
  Routine completing();
};

// Counts as a talk with somebody by being there.
class QuestTrigger : public Component {
 public:
  Ref<NPCCharacter> npc;

  void OnStoryChanged() {}
  void OnQuestChanged() {}
  void started() override;
};
class TutorialSicked : public TutorialSicks {};
