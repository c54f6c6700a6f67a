#include <map>

#include "core/ext/ext.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"

// The quest log as the save keeps it: five texts a character.

static std::string logKey(const char* name) { return Quorvel.PlayerUID() + name; }

static std::vector<Record> savedRecords(const char* name, char betweenRecords, char betweenFields, size_t least) {
  return Record::AllIn(SaveTool::GetString(logKey(name)), betweenRecords, betweenFields, least);
}

// Some errands had other keys in older saves.
static std::string presentKey(const std::string& key) {
  static const std::map<std::string, std::string> renamed{
      {"SORN1", "S1ORN"}, {"SUNDANM1", "SUNDAN2"}, {"OLD1", "TYE2"}, {"OLD2", "LEG4"}, {"PLE1", "KORN5"}};
  const auto found = renamed.find(key);
  return found == renamed.end() ? key : found->second;
}

void PlayerQuestsManager::SaveQuest() {
  if (!Quorvel.playerManager) return;
  std::string running, killed, contact, times;
  for (const QuestRef& quest : Running()) running += quest->QuestKey + "+";
  for (const KilledTask& task : Killed) killed += Str("|", task.TargetKey, "|", task.Count, "|", task.QuestKey, ",");
  for (const ContactTask& task : Contact) contact += Str("|", task.NPCKey, "|", task.Count, ",");
  for (const QuestInTime& quest : QuestsOnTime) times += Str(quest.QuestKey, ",", quest.Time, "&");
  SaveTool::SetString(logKey("_Q_INCOMPLETE"), running);
  SaveTool::SetString(logKey("_Q_COMPLETED"), Ext::WriteList(Completed));
  SaveTool::SetString(logKey("_Q_KILLED"), killed);
  SaveTool::SetString(logKey("_Q_CONTACT"), contact);
  SaveTool::SetString(logKey("_Q_DOING"), times);
}

void PlayerQuestsManager::clear() {
  Completed.clear();
  Killed.clear();
  Contact.clear();
  QuestsOnTime.clear();
  InCompleteQuest.clear();
}

// Who resets the game there must not earn its trophies at once by what the last one did.
void PlayerQuestsManager::OnMainmenu() {
  clear();
  ManualSelectedQuestKey.clear();
  questKeyObjectivePassed.clear();
}

void PlayerQuestsManager::LoadQuest() {
  if (!Quorvel.playerManager) return;
  clear();
  for (const Record& record : savedRecords("_Q_DOING", '&', ',', 2))
    AddedDoingQuest(presentKey(record.Text(0)), record.Time(1));
  for (const std::string& key : Ext::ReadList(SaveTool::GetString(logKey("_Q_INCOMPLETE")), '+')) {
    const QuestRef quest = NPCQuestList::Defined(presentKey(key));
    if (!quest) Log::Info("Nobody gives the quest \"", key, "\" any more");
    AddQuestToIncompleteList(quest);
  }
  std::ranges::transform(Ext::ReadList(SaveTool::GetString(logKey("_Q_COMPLETED"))), std::back_inserter(Completed),
                         presentKey);
  for (const Record& record : savedRecords("_Q_KILLED", ',', '|', 3))
    Killed.push_back({record.Text(1), presentKey(record.Text(3)), record.Int(2)});
  for (const Record& record : savedRecords("_Q_CONTACT", ',', '|', 3))
    Contact.push_back({record.Text(1), record.Int(2)});
}
