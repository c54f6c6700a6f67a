#include "quests/achievements/achievement_widgets.h"

#include <algorithm>

#include "core/quorvel.h"
#include "core/travel/scene_loader.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_place.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/list_parts.h"

DESCRIBE(AchievementGUI, Component) {
  FIELDS(LabelText, Icon, PassedObject, Elements)
  METHODS(OpenAchievement)
}
DESCRIBE(AchievementDetail, Component) {
  FIELDS(NameText, DetailText, Icon)
  METHODS(Close)
}
DESCRIBE(NotificationGUI, Component) { FIELDS(NameText, Icon, TimeShow, Object, Alpha) }
DESCRIBE(AchievementList, Component) { FIELDS(MethodCall) }
DESCRIBE(MoveIfVisible, Component) { FIELDS(ObjectRect, ObjectVisible, MovePosition, MoveShare) }

static std::string progressText(const AchievementInstance& achievement) {
  if (achievement.Passed || !Quorvel.IsPlaying || !Quorvel.sceneLoader) return "";
  const auto green = [](const auto& have, const auto& need) {
    return Str(" <color=#37ff30>", have, "/", need, "</color>");
  };
  const std::string& key = achievement.AchievementKey;
  if (key == "ACHIEVEMENT_1_24") return green(Quorvel.sceneLoader->Reached.size(), Quorvel.sceneLoader->SceneCountMax);
  if (key == "ACHIEVEMENT_1_2" && Played::Inventory())
    return green(Facade::ToMoneyFormat(Played::Inventory()->Money), "1,000,000");
  if (key == "ACHIEVEMENT_1_19" && Quorvel.playerQuest) return green(Quorvel.playerQuest->Completed.size(), 100);
  return "";
}

// Until it is earned, a medal without a second picture is shown in grey.
static void showMedal(const Ref<Image>& icon, const AchievementInstance& achievement) {
  const bool isGrey = !achievement.Passed && !achievement.IconNotPassed;
  ShowPicture(icon, achievement.Passed || isGrey ? achievement.Icon : achievement.IconNotPassed);
  if (icon) icon->Look = isGrey ? Paint::Grey : Paint::Normal;
}

// --- a row

void AchievementGUI::enabled() {
  startColor = !Elements.empty() && Elements[0] ? Elements[0]->Tint : Colors::White;
  for (const Ref<Image>& element : Elements)
    if (element) element->Tint = Colors::Clear;
}

void AchievementGUI::frame() {
  if (!MyAchievement) return;
  const AchievementInstance& mine = *MyAchievement;
  if (AlphaOverall < 1) {
    AlphaOverall = std::clamp(AlphaOverall + 2 * Clock::FrameTime(), 0.0f, 1.0f);
    for (const Ref<Image>& element : Elements)
      if (element) element->Tint = (mine.Passed ? startColor : Color(0.3f, 0.3f, 0.3f)).WithAlpha(AlphaOverall);
  }
  showMedal(Icon, mine);
  SetText(LabelText, Tr(mine.TextENG, mine.Text) + progressText(mine));
  Show(PassedObject, mine.Passed);
}

void AchievementGUI::OpenAchievement() {
  if (MyAchievement && Quorvel.Achievements) Quorvel.Achievements->OpenDetail(MyAchievement);
}

// --- the detail

void AchievementDetail::Setup(const AchievementRef& achievement) {
  MyAchievement = achievement;
  object().Show();
}

void AchievementDetail::Close(bool playSound) {
  object().Hide();
  if (playSound) Quorvel.PlayButtonSound(false, "Close");
}

void AchievementDetail::frame() {
  if (!MyAchievement) return;
  SetText(NameText, Tr(MyAchievement->TextENG, MyAchievement->Text));
  SetText(DetailText, Tr(MyAchievement->TextDetailENG, MyAchievement->TextDetail));
  showMedal(Icon, *MyAchievement);
}

// --- a notice

void NotificationGUI::Setup(const AchievementRef& achievement) {
  MyAchievement = achievement;
  IsShowing = true;
  showTime = 0;
  SetText(NameText, Tr(achievement->TextENG, achievement->Text));
  ShowPicture(Icon, achievement->Icon);
}

void NotificationGUI::frame() {
  if (showTime < TimeShow) showTime += Clock::FrameTime();
  if (showTime >= TimeShow) IsShowing = false;
  if (!IsShowing || showTime < TimeShow - 2) return;
  Alpha *= 0.97f;
  for (const Ref<Image>& image : Object)
    if (image) image->Tint.a = Alpha;
  if (NameText) NameText->Tint.a = Alpha;
}

// --- small helpers

void MoveIfVisible::started() {
  if (ObjectRect) start_ = ObjectRect->At;
}

void MoveIfVisible::frame() {
  if (!ObjectRect) return;
  const bool isAside = ObjectVisible && ObjectVisible->IsActive();
  ObjectRect->At = isAside ? start_ + MovePosition + MoveShare * UiPlaces::ScreenCanvasSize(true) : start_;
}
