#include "quests/achievements/achievement_system.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/objects/find.h"
#include "engine/ui/rows.h"
#include "hud/player_hud.h"
#include "hud/widgets/rect_transform_extensions.h"
#include "quests/achievements/achievement_widgets.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/list_parts.h"

RECORD(AchievementInstance) { FIELDS(AchievementKey, Text, TextENG, Icon, IconNotPassed, TextDetail, TextDetailENG) }
DESCRIBE(AchievementSystem, Component) {
  FIELDS(Achievements, AchievementSavedKey, AchievementApplyDeley, AchievementObject, Instance, Canvas,
         ScrollAchievement, Detail, Menu, NotificationInstance, NotificationCanvas, AddingSFX, OffsetY)
  METHODS(Open, Close)
}

void Achieve(std::string_view key) {
  if (Quorvel.Achievements) Quorvel.Achievements->SetAchievement(key, true, true);
}

void AchievementSystem::started() {
  if (Quorvel.Achievements && Quorvel.Achievements != this) return object().Destroy();
  Quorvel.Achievements = *this;
  if (!object().Parent()) object().SetLasting();
  ReloadAchievements();
}

// --- granting

AchievementRef AchievementSystem::find(std::string_view key) const {
  const auto found = std::ranges::find(Achievements, key, &AchievementInstance::AchievementKey);
  return found == Achievements.end() ? nullptr : *found;
}

void AchievementSystem::SetAchievement(std::string_view key, bool passed, bool notification) {
  const AchievementRef achievement = find(key);
  if (!achievement || achievement->Passed == passed) return;
  achievement->Passed = passed;
  if (!passed) return;
  if (notification) Run(announce(achievement));
  DirectSaveAchievement(key);
}

// What an arrival has earned is seen and heard once the place is.
Routine AchievementSystem::announce(AchievementRef achievement) {
  co_await Until([] { return !Quorvel.IsLoadingScene; });
  AddNotification(achievement);
}

bool AchievementSystem::IsAchievementPassed(std::string_view key) const {
  const AchievementRef achievement = find(key);
  return achievement && achievement->Passed;
}

std::string_view AchievementSystem::TrophyFor(std::string_view creature) {
  static constexpr std::pair<std::string_view, std::string_view> trophies[] = {{"TIGER", "ACHIEVEMENT_1_1"},
                                                                               {"COVITBOSS", "ACHIEVEMENT_1_10"},
                                                                               {"AEWWY", "ACHIEVEMENT_1_13"},
                                                                               {"ELP", "ACHIEVEMENT_1_15"}};
  for (const auto& [beaten, key] : trophies)
    if (beaten == creature) return key;
  return "";
}

void AchievementSystem::AchievementKilledScore() { Run(killedScore()); }

Routine AchievementSystem::killedScore() {
  co_await Seconds(AchievementApplyDeley);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !Quorvel.playerQuest) co_return;
  player->Status.JobArchivementUpdate();
  for (const KilledTask& task : Quorvel.playerQuest->Killed) SetAchievement(TrophyFor(task.TargetKey), true, false);
  if (Quorvel.playerQuest->Completed.size() >= 100) SetAchievement("ACHIEVEMENT_1_19", true, false);
}

// --- the save

void AchievementSystem::DirectSaveAchievement(std::string_view key) {
  SaveTool::SetString(AchievementSavedKey, Str(SaveTool::GetString(AchievementSavedKey), ",", key));
}

// A save from the cloud may lack what was earned on this device: both count.
void AchievementSystem::loadFlags() {
  const std::vector<std::string> saved = Ext::ReadList(SaveTool::GetString(AchievementSavedKey));
  for (const AchievementRef& achievement : Achievements) {
    if (Ext::Has(saved, achievement->AchievementKey))
      achievement->Passed = true;
    else if (achievement->Passed)
      DirectSaveAchievement(achievement->AchievementKey);
  }
  achievementLoaded = true;
}

void AchievementSystem::SetFirstPassedLoaded() {
  if (!achievementLoaded) loadFlags();
}

void AchievementSystem::ReloadAchievements() {
  loadFlags();
  hideList();
}

void AchievementSystem::ResetAllAchievement() {
  for (const AchievementRef& achievement : Achievements) achievement->Passed = false;
}

void AchievementSystem::RemoveAllSavedAchievement() {
  ResetAllAchievement();
  SaveTool::SetString(AchievementSavedKey, "");
}

// --- the list

void AchievementSystem::Open() {
  if (!Quorvel.HUD) return;
  if (!Menu) Menu = Find::Named("MainMenu");
  Show(Menu, false);
  Quorvel.HUD->ShowInterface(true, false);
  Show(AchievementObject);
  LoadAchievement(true);
}

void AchievementSystem::Close(bool playSound) {
  Show(Menu);
  ClearAchievement();
  hideList();
  if (playSound) Quorvel.PlayButtonSound(false, "Close");
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
}

void AchievementSystem::hideList() {
  Show(AchievementObject, false);
  if (Detail) Detail->Close(false);
}

void AchievementSystem::LoadAchievement(bool spawn) {
  AddAchievements.clear();
  loadFlags();
  if (!spawn) return;
  AddAchievements = Rows::Build(ListOf(Canvas), Instance, Achievements,
                                [this](AchievementGUI& row, const AchievementRef& one) {
                                  row.Setup(one);
                                  WatchRowIn(row, ScrollAchievement);
                                },
                                {.gap = 0});
}

void AchievementSystem::ClearAchievement() {
  if (Canvas) Canvas->object().DestroyChildren();
}

void AchievementSystem::OpenDetail(const AchievementRef& achievement) {
  if (!Detail) return;
  Detail->Setup(achievement);
  Quorvel.PlayPaperSound();
}

// --- the notices

void AchievementSystem::AddNotification(const AchievementRef& achievement) {
  if (AddingSFX) Quorvel.Play2DSound(AddingSFX);
  const Ref<NotificationGUI> notice = Rows::Add(ListOf(NotificationCanvas), NotificationInstance);
  if (!notice) return;
  notice->object().Need<UiRect>()->SetLocalPosition({});
  notice->Setup(achievement);
  NotificationList.push_back(notice);
}

void AchievementSystem::frame() {
  if (Quorvel.HUD && NotificationCanvas)
    RectTransformExtensions::SetTop(*NotificationCanvas, IsShown(Quorvel.HUD->NPCDialogObject) ? 180.0f : 0.0f);
  std::erase_if(NotificationList, [](const Ref<NotificationGUI>& notice) {
    if (notice && !notice->IsShowing) notice->object().Destroy();
    return !notice || !notice->IsShowing;
  });
  float index = 0;
  for (const Ref<NotificationGUI>& notice : NotificationList) {
    UiRect& rect = *notice->Get<UiRect>();
    const Vec2 at = rect.LocalPosition();
    rect.SetLocalPosition({at.x, (at.y + OffsetY - rect.Height() * index++) / 2});
  }
}
