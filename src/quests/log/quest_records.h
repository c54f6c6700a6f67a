#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

class ItemData;
struct NPC;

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
  Jay,  // the fast of the tenth month
  All   // always met
};

struct QuestReward {
  Ref<ItemData> Item;
  int Num = 0, MoneyGive = 0;
  bool IsAvairable = false;
  int EXPgive = 0, EXPJobGive = 100;
  float EXPgivePercent = 0, EXPJobGivePercent = 0, Happyness = 0.1f;
  std::string ActionText;  // a method of the giver, perhaps with "#" and a number; also becomes an event flag
  int Relationship = 0;
  bool ForceRelation = false;  // also between those who are close already
};

// One thing that a button of a dialog does.
struct ActionMessager {
  std::string ActionMethod = "NPCCloseAll", Target = "NPC";
};

// An answer that the player can give.
struct NPCOption {
  bool CanSkip = false;
  std::string TextOptionENG, TextOption, OptionID;
  std::vector<ActionMessager> ActionMethod;
  Picture Icon;

  NPCOption() = default;
  explicit NPCOption(const std::vector<std::string>& paras);  // its actions
};

// One page of talk with its answers.
struct NPCDialog {
  std::string TextTH, TextENG, DialogID;
  std::vector<NPCOption> Option;

  const std::string& TextNow() const;  // in the player's language
  NPCOption* GetOption(std::string_view id);
};

struct QuestObjective {
  std::string QuestKey;
  QuestObjectiveType ObjectiveType = QuestObjectiveType::Item;
  Ref<ItemData> Item;
  int Num = 0;
  float MiniNumber = 0;
  std::string Key;

  bool Is(QuestObjectiveType kind) const { return ObjectiveType == kind; }
  bool AsksFor(std::string_view itemKey) const;  // an item objective that names it, as its Item or its Key
};

// A quest as its giver knows it. There is one of each; the quest log and the screens share it.
struct NPCQuestInstance {
  bool DontShowSuccess = false;
  int EmotionFinish = 3;
  bool IsHighPriolity = false;  // with its EventNeeded, it goes before all else
  std::string QuestName, QuestNameENG;
  std::shared_ptr<NPC> Owner;  // once the quest screen has shown it
  int Level = 0;
  std::string QuestKey;  // the owner's key and a number: "GEN11"
  std::string NPCKey;
  bool IsAskYouFirst = false, IsForceShowMark = false;
  float DelayPassing = 0;

  // --- when it is offered: any one of these is enough
  Ref<ItemData> ItemNeeded;
  bool RemoveItemAfterNeeded = true, ReturnAfterCancel = false;
  int ItemNeededCount = 0;
  std::string ContinueQuestKey, CompleteQuestKey;
  std::string NoQuestKey;      // never offered once this one is completed; "JOBBED" marks the quests of a job
  std::string PassedEventKey;  // with this flag all objectives count as met
  int JobLevelRequest = 0, JobIndexRequest = 0;
  std::string MapReached;
  int RelationNeeded = 0;
  int MonthNeeded = 0;  // 1 to 12; it ends with its month
  bool OnlyFirstDay = false;
  std::string EventNeeded, KillNeeded;
  int KillCountNeeded = 0;
  float InfectedNeeded = 0;

  std::vector<Sound> AcceptSound, CompleteSound, CancelSound;
  std::vector<NPCDialog> Dialog, IncompleteDialog, CompleteDialog;
  std::vector<QuestObjective> Objective;
  std::vector<QuestReward> QuestRewards;

  NPCQuestInstance() = default;
  NPCQuestInstance(std::string_view qname, std::string_view qkey, std::string_view continuequest = "",
                   std::string_view completequest = "");

  const std::string& NameNow() const;  // in the player's language
  QuestObjectiveType GetObjectiveType(int index) const;
  bool IsFast() const;
  bool IsEasyQuest() const;
  void PlaySoundAcceptQuest(Vec3 position) const;
  void PlaySoundCompleteQuest(Vec3 position) const;
  void PlaySoundCancel(Vec3 position) const;
};
using QuestRef = std::shared_ptr<NPCQuestInstance>;

std::string OwnerOf(std::string_view questKey);  // "FISHERMAN10" -> "FISHERMAN"

// --- what the quest log keeps
struct QuestInProcess {
  QuestRef QuestInstance;  // none when nobody gives that quest any more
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
// A quest that the screen could follow, and how far away the one is who would take it.
struct QuestSuccessDistance {
  QuestRef Quest;
  float Distance = 0;
  std::string Key;
};

// How far an objective has come.
struct ObjectiveProgress {
  int64_t Have = 0, Need = 0;
  bool IsMet = false;
};

// --- the short forms in which data may write them (quest_data.cpp, docs/quests.md)
#define HAS_SHORT_FORM(T)                                           \
  template <>                                                       \
  struct ValueOf<T> {                                               \
    static void read(T& value, const Data& data, Reading& reading); \
  };
HAS_SHORT_FORM(ActionMessager)
HAS_SHORT_FORM(NPCOption)
HAS_SHORT_FORM(QuestObjective)
HAS_SHORT_FORM(NPCQuestInstance)
#undef HAS_SHORT_FORM
