#include "core/ext/lists.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/texts.h"
#include "persistence/store/save_tool.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"

// The quest log and the story as the save keeps them.

static std::string Key(const char* name) {
  return Quorvel.playerManager ? Quorvel.playerManager->PlayerUID + name : std::string();
}

void PlayerQuestsManager::SaveQuest() {
  if (!Quorvel.playerManager) return;
  std::string running, killed, contact, times;
  for (const QuestInProcess& quest : InCompleteQuest)
    if (quest.QuestInstance) running += quest.QuestInstance->QuestKey + "+";
  for (const KilledTask& task : Killed) killed += Str("|", task.TargetKey, "|", task.Count, "|", task.QuestKey, ",");
  for (const ContactTask& task : Contact) contact += Str("|", task.NPCKey, "|", task.Count, ",");
  for (const QuestInTime& quest : QuestsOnTime) times += Str(quest.QuestKey, ",", quest.Time, "&");
  SaveTool::SetString(Key("_Q_INCOMPLETE"), running);
  SaveTool::SetString(Key("_Q_COMPLETED"), Lists::Write(Completed));
  SaveTool::SetString(Key("_Q_KILLED"), killed);
  SaveTool::SetString(Key("_Q_CONTACT"), contact);
  SaveTool::SetString(Key("_Q_DOING"), times);
}

void PlayerQuestsManager::LoadQuest() {
  if (!Quorvel.playerManager) return;
  Completed = Lists::Read(SaveTool::GetString(Key("_Q_COMPLETED")));
  Killed.clear();
  Contact.clear();
  QuestsOnTime.clear();
  for (const std::string& record : Lists::Read(SaveTool::GetString(Key("_Q_KILLED"))))
    if (std::vector<std::string> f = Texts::Split(record, '|'); f.size() >= 3)
      Killed.push_back({f[1], f.size() > 3 ? f[3] : "", Numbers::IntOr0(f[2])});
  for (const std::string& record : Lists::Read(SaveTool::GetString(Key("_Q_CONTACT"))))
    if (std::vector<std::string> f = Texts::Split(record, '|'); f.size() >= 3)
      Contact.push_back({f[1], Numbers::IntOr0(f[2])});
  for (const std::string& record : Lists::Read(SaveTool::GetString(Key("_Q_DOING")), '&'))
    if (std::vector<std::string> f = Texts::Split(record, ','); f.size() >= 2)
      QuestsOnTime.push_back({f[0], Numbers::Int64Or0(f[1])});
}

void StoryLineManager::SaveStory() {
  if (Quorvel.playerManager) SaveTool::SetString(Key("_STORY"), Lists::Write(StoryPassed));
}

void StoryLineManager::LoadStory() {
  if (!Quorvel.playerManager) return;
  StoryPassed = StoryEnded = Lists::Read(SaveTool::GetString(Key("_STORY")));
  if (Quorvel.gameData) Quorvel.gameData->object().SendUpward("OnStartGame");
}
