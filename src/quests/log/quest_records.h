#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class ItemData;

// What has to be done. Key and Num mean what the kind needs: an item and its count, a scene, an event flag, seconds.
enum class QuestObjectiveType : int {
  Item,
  Kill,
  Contact,
  Complete,
  Money,
  Reached,
  Event,
  Relationship,
  Wait,
  Follow,
  Jay,
  All
};

struct QuestObjective {
  std::string QuestKey;
  QuestObjectiveType ObjectiveType = QuestObjectiveType::Item;
  Ref<ItemData> Item;
  int Num = 0;
  std::string Key;
};

struct QuestReward {
  Ref<ItemData> Item;
  int Num = 0, MoneyGive = 0, EXPgive = 0, EXPJobGive = 100;
  float EXPgivePercent = 0, EXPJobGivePercent = 0, Happyness = 0.1f;
  std::string ActionText;  // a method of the giver, perhaps with "#" and a number; also becomes an event flag
  int Relationship = 0;
  bool ForceRelation = false;
};

// What one button of a dialog does.
struct ActionMessager {
  std::string ActionMethod = "NPCCloseAll", Target = "NPC";
};
struct NPCOption {
  std::string TextOptionENG, TextOption, OptionID;
  std::vector<ActionMessager> ActionMethod;
};
struct NPCDialog {
  std::string TextTH, TextENG, DialogID;
  std::vector<NPCOption> Option;
  const NPCOption* GetOption(std::string_view id) const;
};

// A quest as its giver knows it. There is one of each; the quest log and the screens share it.
struct NPCQuestInstance {
  bool DontShowSuccess = false;
  int EmotionFinish = 3;
  bool IsHighPriolity = false;
  std::string QuestName, QuestNameENG;
  int Level = 0;
  std::string QuestKey;  // the owner's key and a number: "GEN11"
  std::string NPCKey;
  bool IsAskYouFirst = false, IsForceShowMark = false;
  float DelayPassing = 0;
  Ref<ItemData> ItemNeeded;
  bool RemoveItemAfterNeeded = true;
  int ItemNeededCount = 0;
  std::string ContinueQuestKey, CompleteQuestKey;
  std::string NoQuestKey;  // never offered once this one is completed; "JOBBED" marks the quests of a job
  std::string PassedEventKey;
  int JobLevelRequest = 0, JobIndexRequest = 0;
  std::string MapReached;
  int RelationNeeded = 0;
  int MonthNeeded = 0;  // 1 to 12
  bool OnlyFirstDay = false;
  std::string EventNeeded, KillNeeded;
  int KillCountNeeded = 0;
  float InfectedNeeded = 0;
  std::vector<Sound> AcceptSound, CompleteSound, CancelSound;
  std::vector<NPCDialog> Dialog, IncompleteDialog, CompleteDialog;
  std::vector<QuestObjective> Objective;
  std::vector<QuestReward> QuestRewards;
};

// --- what the quest log keeps
struct QuestInProcess {
  std::shared_ptr<NPCQuestInstance> QuestInstance;  // none when nobody gives that quest any more
};
struct QuestInTime {
  std::string QuestKey;
  int64_t Time = 0;  // of the acceptance, in game seconds
};
struct KilledTask {
  std::string TargetKey, QuestKey;
  int Count = 0;
};
struct ContactTask {
  std::string NPCKey;
  int Count = 0;
};
