#include <algorithm>

#include "engine/data/data_files.h"
#include "engine/data/record_file.h"
#include "quests/log/quest_records.h"

// How quests and talk are written in data files.

ENUM(QuestObjectiveType, Item, Kill, Contact, Complete, Money, Reached, Event, Relationship, Wait, Follow, Jay, All)
RECORD(QuestObjective) { FIELDS(QuestKey, ObjectiveType, Item, Num, MiniNumber, Key) }
RECORD(QuestReward) {
  FIELDS(Item, Num, MoneyGive, IsAvairable, EXPgive, EXPJobGive, EXPgivePercent, EXPJobGivePercent, Happyness,
         ActionText, Relationship, ForceRelation)
}
RECORD(ActionMessager) { FIELDS(ActionMethod, Target) }
RECORD(NPCOption) { FIELDS(CanSkip, TextOptionENG, TextOption, OptionID, ActionMethod, Icon) }
RECORD(NPCDialog) { FIELDS(TextTH, TextENG, DialogID, Option) }
RECORD(NPCQuestInstance) {
  FIELDS(DontShowSuccess, EmotionFinish, IsHighPriolity, QuestName, QuestNameENG, Level, QuestKey, NPCKey,
         IsAskYouFirst, IsForceShowMark, DelayPassing, ItemNeeded, RemoveItemAfterNeeded, ReturnAfterCancel,
         ItemNeededCount, ContinueQuestKey, CompleteQuestKey, NoQuestKey, PassedEventKey)
  FIELDS(JobLevelRequest, JobIndexRequest, MapReached, RelationNeeded, MonthNeeded, OnlyFirstDay, EventNeeded,
         KillNeeded, KillCountNeeded, InfectedNeeded, AcceptSound, CompleteSound, CancelSound, Dialog, IncompleteDialog,
         CompleteDialog, Objective, QuestRewards)
}

namespace {
// What all talk has in common: the answers that pages name, and the sounds of a quest that brings none of its own.
struct CommonTalk {
  std::map<std::string, NPCOption> Answers;
  std::vector<Sound> AcceptSound, CompleteSound, CancelSound;
};
RECORD(CommonTalk) { FIELDS(Answers, AcceptSound, CompleteSound, CancelSound) }

const CommonTalk& commonTalk() {
  static CommonTalk talk;
  static bool isRead = false;
  if (!std::exchange(isRead, true)) ReadRecord("talk.json", talk);
  return talk;
}
const bool talkIsChecked = DataFiles::AddReader("talk.json", [] { commonTalk(); });

// { "Kill": "RAT" } and { "Money": 500 }: the kind stands for ObjectiveType and for the one value that it needs.
bool readKind(QuestObjective& objective, const std::string& name, const Data& value, Reading& reading) {
  int64_t kind = 0;
  if (name == "Item" || !NamesOf<QuestObjectiveType>().Read(Data::Of(name), kind)) return false;
  objective.ObjectiveType = static_cast<QuestObjectiveType>(kind);
  if (value.Is(Data::Kind::Text))
    objective.Key = value.text;
  else
    ValueOf<int>::read(objective.Num, value, reading);
  return true;
}
}  // namespace

void ValueOf<ActionMessager>::read(ActionMessager& action, const Data& data, Reading& reading) {
  if (data.Is(Data::Kind::Text))
    action.ActionMethod = data.text;
  else
    FieldsOf<ActionMessager>().Read(&action, data, reading);
}

void ValueOf<NPCOption>::read(NPCOption& option, const Data& data, Reading& reading) {
  if (!data.Is(Data::Kind::Text)) return FieldsOf<NPCOption>().Read(&option, data, reading);
  const auto answer = commonTalk().Answers.find(data.text);
  if (answer == commonTalk().Answers.end()) return reading.Fail(data, "the name of an answer of talk.json");
  option = answer->second;
  option.OptionID = answer->first;
}

void ValueOf<QuestObjective>::read(QuestObjective& objective, const Data& data, Reading& reading) {
  if (!data.Is(Data::Kind::Map)) return reading.Fail(data, "an objective { ... }");
  objective.Num = 1;
  for (const auto& [name, value] : data.members) {
    if (readKind(objective, name, value, reading)) continue;
    if (const FieldEntry* field = FieldsOf<QuestObjective>().Find(name))
      field->kind->read(field->In(&objective), value, reading);
    else
      reading.Fail(value, "a kind of objective, or Num, in place of \"" + name + "\"");
    if (name == "Item" && objective.Key.empty()) objective.Key = value.text.substr(value.text.rfind('/') + 1);
  }
}

void ValueOf<NPCQuestInstance>::read(NPCQuestInstance& quest, const Data& data, Reading& reading) {
  quest.AcceptSound = commonTalk().AcceptSound;
  quest.CompleteSound = commonTalk().CompleteSound;
  quest.CancelSound = commonTalk().CancelSound;
  FieldsOf<NPCQuestInstance>().Read(&quest, data, reading);
  if (quest.NPCKey.empty()) quest.NPCKey = OwnerOf(quest.QuestKey);
  for (QuestObjective& objective : quest.Objective) objective.QuestKey = quest.QuestKey;
}
