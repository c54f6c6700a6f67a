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

  void SetFirstPassedLoaded();
  void SetAchievement(std::string_view key, bool passed, bool notification);
  void AchievementKilledScore();
};
