#pragma once
#include <string>
#include <vector>

#include "engine/base/color.h"
#include "quests/achievements/achievement_system.h"

class Image;
class Label;

// A row of the list. It fades in, bright when it is earned and dark while not.
class AchievementGUI : public Component {
 public:
  Ref<Label> LabelText;
  Ref<Image> Icon;
  Ref<Object> PassedObject;
  AchievementRef MyAchievement;
  std::vector<Ref<Image>> Elements;
  float AlphaOverall = 0;

  void Setup(const AchievementRef& achievement) { MyAchievement = achievement; }
  void OpenAchievement();

  void enabled() override;
  void frame() override;

 private:
  Color startColor;
};

// One achievement, large, with what it is given for.
class AchievementDetail : public Component {
 public:
  Ref<Label> NameText, DetailText;
  Ref<Image> Icon;
  AchievementRef MyAchievement;

  void Setup(const AchievementRef& achievement);
  void Close(bool playSound);
  void frame() override;
};

// Tells that an achievement was earned, and fades in its last two seconds.
class NotificationGUI : public Component {
 public:
  Ref<Label> NameText;
  Ref<Image> Icon;
  AchievementRef MyAchievement;
  float TimeShow = 3;
  bool IsShowing = false;
  std::vector<Ref<Image>> Object;  // what fades
  float Alpha = 1;

  void Setup(const AchievementRef& achievement);
  void frame() override;

 private:
  float showTime = 0;
};

// Sends a message upward whenever it is shown.
class AchievementList : public Component {
 public:
  std::string MethodCall;
  void enabled() override { object().SendUpward(MethodCall); }
};

// Moves a rectangle aside while something else is shown.
class MoveIfVisible : public Component {
 public:
  Ref<UiRect> ObjectRect;
  Ref<Object> ObjectVisible;
  Vec2 MovePosition, MoveShare;  // in pixels, and in screens

  void started() override;
  void frame() override;

 private:
  Vec2 start_;
};
