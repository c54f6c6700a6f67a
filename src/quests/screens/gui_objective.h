#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/pictures/picture.h"
#include "quests/log/quest_records.h"

class GUIItem;
class Image;
class Label;

// One objective of a quest as a row: what to do and how far it has come, and once it is met, to whom to go back. It
// holds no progress of its own. A tap shows the item, or on the map where to go.
class GUIObjective : public Component {
 public:
  std::string QuestKey;  // without it the row draws nothing
  Ref<Object> Passed;
  Ref<GUIItem> ItemGUI;
  Ref<::Label> Label, Number;
  Ref<Image> Icon;
  Ref<Object> Timeoff;  // while whoever is needed keeps other hours
  Picture IconMoney, IconWait, IconMap, IconJay, IconRocket, IconGift;
  std::string AnyTask, AnyTaskENG;  // for objectives that have no words of their own
  std::optional<QuestObjective> currentObjective;
  std::string currentQuestKey;
  std::vector<Color> ColorFader;  // of the number, evenly from nothing done to done
  QuestRef MyQuest;
  int Index = -1;  // its place among the rows of the tracked quest; -1: its list places it

  void OpenType(const QuestObjective& questObj, QuestRef quest);
  std::string getNumberColor(int64_t have, int64_t need) const;
  static std::string SecToDay(int64_t sec, bool unit);

  void See();
  void FindMarker();
  void OpenView();
  void ShowDetail();

  void frame() override;

 private:
  // What a row says; what it leaves out stays as the template has it.
  struct Wording {
    Picture icon;
    std::optional<std::string> label, number;
  };

  void refresh();
  Wording word(const ObjectiveProgress& progress) const;
  Wording aboutPerson(std::string_view english, std::string_view thai, std::optional<std::string> number) const;
  Wording aboutEvent() const;
  Wording aboutAnythingElse() const;
  std::optional<std::string> levelOfFriendship() const;
  std::string counter(const ObjectiveProgress& progress, bool isMoney = false) const;
  void sendBackToGiver(const ObjectiveProgress& progress, Wording& wording) const;
  void bindItem();
  void shareRow();

  std::string arrangedFor_;  // label and number
  float fontSize_ = 0;       // as the template has it
};
