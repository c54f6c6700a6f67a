#pragma once
#include <string>
#include <vector>

#include "quests/log/quest_records.h"

class GUIQuestDetail;
class GUIQuestInstance;
class Image;
class Label;
class ScrollView;
class UiRect;

// The screen of the running quests: a row for each, and the choice of which one the screen follows.
class GUIQuestListLoader : public Component {
 public:
  Ref<GUIQuestInstance> QuestInstanceObject;  // template
  Ref<ScrollView> ScrollCanvas;
  Ref<UiRect> Canvas;
  Ref<GUIQuestDetail> QuestDetail;
  float Spacing = 2;
  std::vector<Ref<GUIQuestInstance>> QuestInstances;
  Ref<Image> ManualChoosedImg;
  Ref<Label> ManualChooseText;

  void LoadQuestList();
  void AddQuestList(const QuestRef& quest, int index = 0);
  void LoadQuestData(const QuestRef& quest);
  static QuestRef getQuestByKey(std::string_view key);
  void Clear();
  void ToggleManualChoose();

  void enabled() override;
  void frame() override;
};

// A row of that list.
class GUIQuestInstance : public Component {
 public:
  Ref<Object> PassedIcon;
  std::string NPCKey, QuestName, QuestKey;
  Ref<GUIQuestListLoader> Loader;
  Ref<Image> Icon;
  QuestRef QuestInstance;
  Ref<Label> QuestNameText;
  Ref<Image> Pointer;   // while it is tracked
  Ref<Object> Timeoff;  // while its giver keeps other hours

  void Setup();
  void SelectQuest();
  void frame() override;
};
