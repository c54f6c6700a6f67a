#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/graphics.h"

class SkillData;

// One running skill: its picture, a ring that fills, and the seconds it has left.
class SkillIconObject : public Component {
 public:
  std::shared_ptr<SkillData> Skill;
  float DurationMax = 0;  // 0: as long as the skill lasts at its present level
  float Passed = 0;
  Ref<Image> DurationImage;
  Ref<Label> TimeText;
  Ref<UiRect> Rect;

  bool IsOf(std::string_view key) const;

  void created() override;
  void frame() override;

 private:
  void showTime();

  Ref<Image> icon_;
};

// The timer that ends an icon.
struct SkillIconNotification {
  std::shared_ptr<SkillData> Skill;
  float Duration = 0, TimeCounter = 0;
  Ref<Object> Icon;

  bool HasEnded() const;
};

// The skills that work right now, an icon for each time one was used.
class SkillBuffDisplay : public Component {
 public:
  Ref<Object> Canvas;
  Ref<::SkillIconObject> SkillIconObject;  // template
  std::vector<Ref<::SkillIconObject>> IconLists;
  std::vector<SkillIconNotification> skillIconShow;

  void AddSkillIcon(const std::string& key);
  void AddSkillIcon(const std::shared_ptr<SkillData>& skill, float passed = 0);
  void RemoveIcon(const std::string& key);
  bool IsSkilling(std::string_view key) const;
  void ClearAll();

  void lateFrame() override;

 private:
  void closeRanks();
  void runTimers();
};

// The sign of the player's job.
class IconSkillRender : public Component {
 public:
  Ref<Image> SkillIcon;
  Picture NoJobIcon;
  Ref<Object> ClassII;  // shown for the second class

  void frame() override;

 private:
  void chooseFor(int job, int jobClass);

  Picture useImage_;
};
