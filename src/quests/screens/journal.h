#pragma once
#include <string>
#include <vector>

#include "quests/log/quest_records.h"

class Image;
class Label;
class UiRect;
struct GameScore;
struct ScoreTemplete;

// The rows of the journal: a kind of creature, a completed quest, a score.
class GUIKilledInstance : public Component {
 public:
  Ref<Image> Icon;
  Ref<Label> Name, KilledNum;
};
class GUICompletedInstance : public Component {
 public:
  Ref<Image> NPCIcon;
  Ref<Label> NPCName, QuestName;
};
class GUISucessInstance : public Component {
 public:
  Ref<Image> Icon;
  Ref<Label> Name, Num;
};

struct KillsOrder {
  const NPC* Mon = nullptr;
  int Count = 0, Order = 0;
};

// The journal, in which a character looks back: whom it has beaten, whom it has helped, what it has achieved.
class GUILoadCompletedThings : public Component {
 public:
  std::vector<Ref<Object>> ShowHeader, Indicators;  // by tab: kills, quests, successes
  Ref<UiRect> Canvas;
  Ref<GUIKilledInstance> KilledObj;  // templates
  Ref<GUICompletedInstance> CompletedObj;
  Ref<GUISucessInstance> SuccessObj;
  float Spacing = 3;
  int LatestOpen = 2;
  std::vector<Ref<Object>> SortIndicators;  // newest, least, most
  Ref<Object> Empty;                        // says so on a page without rows

  void ShowKilled();
  void ShowQuestCompleted();
  void ShowThingsSuccess();
  void OrderKills();
  void CloseThis(bool btSound);
  static bool isCanShow(const QuestRef& quest);

  void enabled() override;
  void disabled() override;

 private:
  void openTab(int tab);
  void loadKilledToRaw();
  static std::vector<QuestRef> doneQuests();
  void loadCompletedQuest();
  void loadSuccessThings();
  void listKills(const std::vector<KillsOrder>& kills, bool isNumbered);
  static void setupSuccess(GUISucessInstance& row, const GameScore& score);
  static const ScoreTemplete* getTempalte(std::string_view key);
  void showSortIcon(size_t index);

  int order = 0;  // newest, most, least
};
