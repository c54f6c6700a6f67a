#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/picture.h"
#include "engine/objects/component.h"

struct AchievementInstance {
  std::string AchievementKey, Text, TextENG;
  bool Passed = false;
  Picture Icon, IconNotPassed;
  std::string TextDetail, TextDetailENG;
};

// What the player is proud of. Kept for all characters together.
class AchievementSystem : public Component {
 public:
  std::vector<AchievementInstance> Achievements;
  Ref<Object> AchievementObject;  // the list on the screen
  std::string AchievementSavedKey = "ACHIEVEMENTS";
  bool achievementLoaded = false;

  float AchievementApplyDeley = 3;

  void SetFirstPassedLoaded();
  void SetAchievement(std::string_view key, bool passed, bool notification);
  bool IsAchievementPassed(std::string_view key) const;
  void DirectSaveAchievement(std::string_view key);
  void AchievementKilledScore();

 private:
  Routine killedScore();
};
