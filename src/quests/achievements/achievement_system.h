#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

class AchievementDetail;
class AchievementGUI;
class NotificationGUI;
class ScrollView;
class UiRect;

struct AchievementInstance {
  std::string AchievementKey, Text, TextENG;
  bool Passed = false;
  Picture Icon, IconNotPassed;
  std::string TextDetail, TextDetailENG;
};
using AchievementRef = std::shared_ptr<AchievementInstance>;

// What the player is proud of, kept for all characters together: grants achievements, announces them, and lists them.
class AchievementSystem : public Component {
 public:
  std::vector<AchievementRef> Achievements;
  std::string AchievementSavedKey = "ACHIEVEMENTS";
  float AchievementApplyDeley = 3;
  bool achievementLoaded = false;

  // --- the list
  Ref<Object> AchievementObject;
  Ref<AchievementGUI> Instance;  // template
  Ref<UiRect> Canvas;
  Ref<ScrollView> ScrollAchievement;
  std::vector<Ref<AchievementGUI>> AddAchievements;
  Ref<AchievementDetail> Detail;
  Ref<Object> Menu;  // hidden meanwhile

  // --- the notices
  Ref<NotificationGUI> NotificationInstance;  // template
  Ref<UiRect> NotificationCanvas;
  std::vector<Ref<NotificationGUI>> NotificationList;
  Sound AddingSFX;
  float OffsetY = 0;

  static std::string_view TrophyFor(std::string_view creature);  // "" for most
  void SetAchievement(std::string_view key, bool passed, bool notification);
  bool IsAchievementPassed(std::string_view key) const;
  void DirectSaveAchievement(std::string_view key);
  void AchievementKilledScore();  // grants what was earned unnoticed
  void SetFirstPassedLoaded();
  void ReloadAchievements();
  void ResetAllAchievement();
  void RemoveAllSavedAchievement();

  void Open();
  void Close(bool playSound);
  void OpenDetail(const AchievementRef& achievement);
  void LoadAchievement(bool spawn);
  void ClearAchievement();
  void AddNotification(const AchievementRef& achievement);

  void started() override;
  void frame() override;
  void disabled() override { ClearAchievement(); }

 private:
  AchievementRef find(std::string_view key) const;
  void loadFlags();
  void hideList();
  Routine killedScore(), announce(AchievementRef achievement);
};

// Grants one and announces it, where the game has achievements.
void Achieve(std::string_view key);
