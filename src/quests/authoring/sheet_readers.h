#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "quests/log/quest_records.h"

class NPCCharacter;
class NPCQuestList;
class StoryLine;

// The readers of the writers' sheets that aren't the facade's. What can't be read gives no result and a line in the
// log.

// The fields of a quest's record, which '*' parts.
namespace QuestField {
enum : size_t {
  Key,
  Name,
  Offer,
  Reminder,
  Thanks,
  Objectives,
  Rewards,
  During,
  After,
  AsksFirst,
  Giver,
  Item = 12,
  ItemCount,
  Relation,
  Month,
  Event,
  Kill,
  KillCount,
  ShowsMark,
  Map,
  TakesItem
};
}

// Reads pages of the story, or a plain list of pages.
class DialogReader {
 public:
  std::string NPCKey;
  std::vector<NPCDialog> DialogAll;

  void Applying(std::string_view text);
  const std::vector<NPCDialog>& GetDialog() const { return DialogAll; }
  // Makes the story, or gives its pages their other language.
  static bool ApplyingDialog(StoryLine& storyLine, std::string_view text, std::string_view target,
                             std::string_view storyKey, std::string_view eventActive, std::string_view eventPara,
                             std::string_view author = "");
};

// Adds the quest of a record to a giver.
class DialogLoader {
 public:
  std::string QuestKey, QuestName, QuestNameEng, TextLoaded;
  Ref<NPCQuestList> CurrentNPCQuest;

  void Applying(std::string_view text);
  static std::vector<NPCDialog> GetDialog(std::string_view text);
  static QuestRef GetQuestbyQuestKey(Ref<NPCCharacter> npc, std::string_view questKey);
  static bool IsNumberic(std::string_view text);
  static int GetNumber(std::string_view text);
};
