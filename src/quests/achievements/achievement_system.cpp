#include "quests/achievements/achievement_system.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "persistence/store/save_tool.h"
#include "quests/log/player_quests_manager.h"

RECORD(AchievementInstance) { FIELDS(AchievementKey, Text, TextENG, Icon, IconNotPassed, TextDetail, TextDetailENG) }
DESCRIBE(AchievementSystem, Component) { FIELDS(Achievements, AchievementObject, AchievementSavedKey) }

namespace {
AchievementInstance* FindIn(std::vector<AchievementInstance>& all, std::string_view key) {
  for (AchievementInstance& a : all)
    if (a.AchievementKey == key) return &a;
  return nullptr;
}
}  // namespace

void AchievementSystem::SetAchievement(std::string_view key, bool passed, bool notification) {
  AchievementInstance* achievement = FindIn(Achievements, key);
  if (!achievement || achievement->Passed == passed) return;
  achievement->Passed = passed;
  if (!passed) return;
  if (notification) object().Send("AddNotification", achievement->AchievementKey);
  DirectSaveAchievement(key);
}

bool AchievementSystem::IsAchievementPassed(std::string_view key) const {
  for (const AchievementInstance& a : Achievements)
    if (a.AchievementKey == key) return a.Passed;
  return false;
}

void AchievementSystem::DirectSaveAchievement(std::string_view key) {
  SaveTool::SetString(AchievementSavedKey, Str(SaveTool::GetString(AchievementSavedKey), ",", key));
}

void AchievementSystem::SetFirstPassedLoaded() {
  if (achievementLoaded) return;
  for (const std::string& key : Texts::Split(SaveTool::GetString(AchievementSavedKey), ','))
    if (AchievementInstance* achievement = FindIn(Achievements, key)) achievement->Passed = true;
  achievementLoaded = true;
}

// What was earned before there was a medal for it.
void AchievementSystem::AchievementKilledScore() { Run(killedScore()); }

Routine AchievementSystem::killedScore() {
  co_await Seconds(AchievementApplyDeley);
  Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !Quorvel.playerQuest) co_return;
  player->Status.JobArchivementUpdate();
  static constexpr std::pair<const char*, const char*> trophies[] = {{"ELP", "ACHIEVEMENT_1_15"},
                                                                     {"TIGER", "ACHIEVEMENT_1_1"},
                                                                     {"COVITBOSS", "ACHIEVEMENT_1_10"},
                                                                     {"AEWWY", "ACHIEVEMENT_1_13"}};
  for (const auto& [creature, key] : trophies)
    if (Quorvel.playerQuest->IsKilled(creature)) SetAchievement(key, true, false);
  if (Quorvel.playerQuest->Completed.size() >= 100) SetAchievement("ACHIEVEMENT_1_19", true, false);
}
