#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "persistence/store/save_tool.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"

// The quest log as the save keeps it: five texts a character.

static std::string LogKey(const char* name) { return Quorvel.PlayerUID() + name; }

// The records of a text that have at least so many fields.
static std::vector<std::vector<std::string>> SavedRecords(const char* name, char betweenRecords, char betweenFields,
                                                          size_t fields) {
  std::vector<std::vector<std::string>> records;
  for (const std::string& record : Ext::ReadList(SaveTool::GetString(LogKey(name)), betweenRecords))
    if (std::vector<std::string> parts = Texts::Split(record, betweenFields); parts.size() >= fields)
      records.push_back(std::move(parts));
  return records;
}

void PlayerQuestsManager::SaveQuest() {
  if (!Quorvel.playerManager) return;
  applyLoadedCompleted();
  std::string running, killed, contact, times;
  for (const QuestRef& quest : Running()) running += quest->QuestKey + "+";
  for (const KilledTask& task : Killed) killed += Str("|", task.TargetKey, "|", task.Count, "|", task.QuestKey, ",");
  for (const ContactTask& task : Contact) contact += Str("|", task.NPCKey, "|", task.Count, ",");
  for (const QuestInTime& quest : QuestsOnTime) times += Str(quest.QuestKey, ",", quest.Time, "&");
  SaveTool::SetString(LogKey("_Q_INCOMPLETE"), running);
  SaveTool::SetString(LogKey("_Q_COMPLETED"), Ext::WriteList(Completed));
  SaveTool::SetString(LogKey("_Q_KILLED"), killed);
  SaveTool::SetString(LogKey("_Q_CONTACT"), contact);
  SaveTool::SetString(LogKey("_Q_DOING"), times);
}

void PlayerQuestsManager::LoadQuest() {
  if (!Quorvel.playerManager) return;
  Completed.clear();
  Killed.clear();
  Contact.clear();
  QuestsOnTime.clear();
  InCompleteQuest.clear();

  for (const auto& f : SavedRecords("_Q_DOING", '&', ',', 2)) AddedDoingQuest(f[0], Numbers::Int64Or0(f[1]));
  for (const std::string& key : Ext::ReadList(SaveTool::GetString(LogKey("_Q_INCOMPLETE")), '+')) {
    const QuestRef quest = NPCQuestList::Defined(key);
    if (!quest) Log::Info("Nobody gives the quest \"", key, "\" any more");
    AddQuestToIncompleteList(quest);
  }
  completed = SaveTool::GetString(LogKey("_Q_COMPLETED"));
  loadedCompleteQuest = true;
  for (const auto& f : SavedRecords("_Q_KILLED", ',', '|', 3))
    Killed.push_back({f[1], f.size() > 3 ? f[3] : "", Numbers::IntOr0(f[2])});
  for (const auto& f : SavedRecords("_Q_CONTACT", ',', '|', 3)) Contact.push_back({f[1], Numbers::IntOr0(f[2])});
}

void PlayerQuestsManager::applyLoadedCompleted() {
  if (!std::exchange(loadedCompleteQuest, false)) return;
  for (std::string& key : Ext::ReadList(completed)) Completed.push_back(std::move(key));
}
