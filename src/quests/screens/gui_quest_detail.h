#pragma once
#include <string>
#include <vector>

#include "engine/pictures/picture.h"
#include "quests/log/quest_records.h"

class GUIItem;
class GUIObjective;
class GUIQuestListLoader;
class GUIRewardInstance;
class Image;
class Label;
class ToolTips;
class UiRect;

// One quest, large: who asked and in what words, what is to be done, and what it brings.
class GUIQuestDetail : public Component {
 public:
  Ref<GUIQuestListLoader> questLoader;
  QuestRef questinstance;
  Ref<Label> Name, Description, NPCName;
  Ref<Image> NpcPic;
  Ref<GUIRewardInstance> RewardObject;  // templates
  Ref<GUIObjective> ObjectiveObject;
  Ref<UiRect> ObjectiveCanvas, RewardCanvas;

  void DisplayQuest(const QuestRef& quest);
  void LoadReward(const std::vector<QuestReward>& questReward, const NPC* npc);
  void LoadObjective(const std::vector<QuestObjective>& questObjs, const QuestRef& quest);
  void Clear();
  void clearReward();
  void clearObject();
  void AbadonQuest();

 private:
  void abandon(const QuestRef& quest);
};

enum class RewardKind {
  Experience,
  Item,
  Money,
  JobExperience,
  Happiness,
  Relationship,
  ExperienceShare,
  JobExperienceShare
};

// One thing that a quest brings.
class GUIRewardInstance : public Component {
 public:
  Ref<Image> Icon;
  Ref<::Label> Label;
  Picture ExpIcon, ExpJobIcon, ExpPercentIcon, ExpJobPercentIcon, GoldIcon, HappynessIcon;
  Ref<GUIItem> ItemGUI;
  Ref<ToolTips> TT;
  Ref<Object> ClassII;

  void OpenReward(const QuestReward& reward, RewardKind type, const NPC* npc);
  void GiveJob(int jobIndex, int classIndex);  // jobs from 0
  void ShowDetail();

 private:
  void show(const Picture& icon, const std::string& label, const std::string& english, const std::string& thai);
};
