#include "quests/tutorials/tips.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/time/clock.h"
#include "quests/unasked.h"

DESCRIBE(Tutorial, Component) {
  FIELDS(Delay, ObjectTutorial, Key)
  METHODS(Close)
}
DESCRIBE(SickTutorial, Component) {
  FIELDS(Tutorial, Advice, IsActualLearned)
  METHODS(Learn)
}
DESCRIBE(TutorialSicks, Component) { FIELDS(TutorialPage, ToturialSick) }

void Tutorial::enabled() {
  Log::Info(object().Name());
  Show(ObjectTutorial, false);
  working = true;
  timetmp = 0;
}

void Tutorial::frame() {
  if (!working || !Unasked::MaySpeak || !ObjectTutorial || !IsShown(ObjectTutorial->Parent())) return;
  timetmp += Clock::FrameTime();
  if (timetmp < Delay) return;
  working = IsShowed = !SaveTool::HasKey(Quorvel.PlayerUID() + Key);
  ObjectTutorial->Show(IsShowed);
}

void Tutorial::Close() {
  Quorvel.PlayButtonSound(false, "Close");
  SaveTool::SetInt(Quorvel.PlayerUID() + Key, 1);
}

void SickTutorial::Learn() {
  Quorvel.PlayButtonSound(false, "Learn");
  IsActualLearned = true;
}

void SickTutorial::frame() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const bool isSick = player && player->IsAlive && player->Status.Infected > 0;
  Show(Tutorial, isSick);
  if (isSick) Show(Advice, Unasked::MaySpeak && !IsActualLearned && !SaveTool::HasKey("LearnSicked"));
}

void TutorialSicks::SaveTutorial() const {
  if (ToturialSick && ToturialSick->IsActualLearned) SaveTool::SetInt("LearnSicked", 10);
}
