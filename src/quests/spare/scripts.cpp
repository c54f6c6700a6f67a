#include "quests/spare/scripts.h"

#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "hud/player_hud.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/list_parts.h"
#include "quests/tutorials/tips.h"

DESCRIBE(OnDestroyChecker, Component) {}
DESCRIBE(DemoAchievement, Component) {
  FIELDS(AchievementSystemObject, AchievementSystemInstance, Language)
  METHODS(OpenAchievement, AddAchievement, RemoveAll, ChangeLanguage)
}
DESCRIBE(AddSuccessQuest, Component) { FIELDS(QuestKey, SaveQuest) }
DESCRIBE(QuestTrigger, Component) {
  FIELDS(npc)
  METHODS(OnStoryChanged, OnQuestChanged)
}
DESCRIBE(TutorialSicked, TutorialSicks) {}

void OnDestroyChecker::destroyed() { Log::Info("<color=red>Destroying </color>", object().Name()); }

void DemoAchievement::AddAchievement() {
  if (!AchievementSystemInstance) return;
  if (const AchievementRef any = Chance::Pick(AchievementSystemInstance->Achievements))
    AchievementSystemInstance->SetAchievement(any->AchievementKey, true, true);
}

void DemoAchievement::RemoveAll() {
  if (AchievementSystemInstance) AchievementSystemInstance->RemoveAllSavedAchievement();
}

void DemoAchievement::ChangeLanguage() { Quorvel.Language = IsEnglish() ? GameLanguage::TH : GameLanguage::EN; }

void DemoAchievement::frame() { SetText(Language, Tr("EN", "TH")); }

void AddSuccessQuest::started() {
  if (!Quorvel.playerQuest) return;
  Quorvel.playerQuest->LoadQuest();
  Run(completing());
}

Routine AddSuccessQuest::completing() {
  co_await EndOfFrame();
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (!log) co_return;
  Log::Info("<color=#00ff33>Playing</color>");
  log->AddCompleteKey(QuestKey);
  log->RemoveIncompltedKey(QuestKey);
  if (SaveQuest) log->SaveQuest();
}

void QuestTrigger::started() {
  if (Quorvel.playerQuest && npc && !(Quorvel.HUD && Quorvel.HUD->IsDialogOpenned()))
    Quorvel.playerQuest->OpenQuestByNPC(npc);
}
