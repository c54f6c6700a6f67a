#include "quests/tutorials/tutorial_pages.h"

#include <algorithm>

#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "quests/story/story_line.h"
#include "quests/tutorials/tips.h"
#include "quests/unasked.h"

RECORD(TutorialPage) { FIELDS(Time, page, Learned, Paused) }
DESCRIBE(TutorialShowPages, Component) { FIELDS(PagesList, SoundLearn) }
DESCRIBE(CountdownTutorial, Component) { FIELDS(ShowTimeSec, TutorialObject) }

// --- what was learned

void TutorialShowPages::ReLearnedTutorial() {
  now_ = {};
  isStarted_ = true;
  for (TutorialPage& lesson : PagesList) lesson.Learned = false;
}

void TutorialShowPages::StartTutorial() {
  ReLearnedTutorial();
  for (const std::string& field : Ext::ReadList(SaveTool::GetString("TUTORIALSTEPS")))
    if (const size_t index = static_cast<size_t>(Numbers::ParseInt(field).value_or(-1)); index < PagesList.size())
      PagesList[index].Learned = true;
  if (SaveTool::GetInt("FirstPlay") <= 0) return;
  Log::Info("<color=red>Old Player</color>");
  for (TutorialPage& lesson : PagesList) lesson.Learned = true;
}

void TutorialShowPages::SaveTutorial() const {
  if (!isStarted_) return;
  std::string steps;
  for (size_t i = 0; i < PagesList.size(); ++i)
    if (PagesList[i].Learned) steps += Str(i, ",");
  SaveTool::SetString("TUTORIALSTEPS", steps);
}

void TutorialShowPages::ResetTutorial() {
  SaveTool::SetString("TUTORIALSTEPS", "");
  ReLearnedTutorial();
  Log::Info("<color=red>Reset</color> Tutorial!");
}

// --- teaching

void TutorialShowPages::frame() {
  if (!isStarted_ && Quorvel.IsPlaying) StartTutorial();
  if (PagesList.empty()) return;
  waitForStory();
  if (now_.isCanTeach) now_.startTutorialTmp += Clock::FrameTime();
  if (!mayShow()) return closeAllPage();

  TutorialPage& current = PagesList[now_.lastShowIndex];
  if (now_.timeNextTutorial >= current.Time) {
    current.Learned = true;
    now_.timeNextTutorial = 0;
    return closeAllPage();
  }
  now_.timeNextTutorial += Clock::FrameTime();
  if (!current.Paused || now_.keepContinue || !current.Learned) showNextPage();
}

void TutorialShowPages::waitForStory() {
  const bool isInHouse = Quorvel.SceneName() == "myhouse";
  if (!Quorvel.story || !Quorvel.story->IsStoryEnded(isInHouse ? "FIRSTSTART" : "GONEHOME")) {
    now_.timeTmp = 0;
    now_.isCanTeach = false;
    return;
  }
  if (isInHouse ? now_.isCanTeach : now_.keepContinue) return;
  now_.timeTmp += Clock::FrameTime();
  now_.isCanTeach = now_.timeTmp >= 0.5f;
  if (!now_.isCanTeach || isInHouse) return;
  now_.timeNextTutorial = 0;
  now_.keepContinue = true;
  if (const auto last = std::ranges::find(PagesList, true, &TutorialPage::Paused); last != PagesList.end())
    now_.specialStartIndex = static_cast<size_t>(last - PagesList.begin()) + 1;
}

bool TutorialShowPages::mayShow() const {
  const Ref<SickTutorial> sick = Get<SickTutorial>();
  if (sick && sick->Advice && sick->Advice->IsActive()) return false;  // it lies over the lessons
  return now_.isCanTeach && now_.startTutorialTmp >= 1 && Unasked::CanSpeakNow();
}

void TutorialShowPages::showNextPage() {
  size_t& from = now_.specialStartIndex;
  if (from != 0 && (from >= PagesList.size() || PagesList[from].Learned)) {
    from = 0;
    return;
  }
  const auto next = std::ranges::find(PagesList.begin() + static_cast<std::ptrdiff_t>(from), PagesList.end(), false,
                                      &TutorialPage::Learned);
  if (next == PagesList.end()) return;
  now_.lastShowIndex = static_cast<size_t>(next - PagesList.begin());
  Show(next->page);
  playSoundLearn();
}

void TutorialShowPages::closeAllPage() {
  for (const TutorialPage& lesson : PagesList) Show(lesson.page, false);
}

void TutorialShowPages::playSoundLearn() {
  const int page = static_cast<int>(now_.lastShowIndex);
  if (std::exchange(now_.playSoundIndex, page) != page) Quorvel.Play2DSound(SoundLearn, true);
}

// --- the first tip

void CountdownTutorial::frame() {
  if (work && Unasked::MaySpeak && Quorvel.IsPlaying && Quorvel.SceneName() != "menu") {
    work = false;
    timeTmp = Clock::Now();
    Run(showing());
  }
  if (!work && Clock::Now() - timeTmp >= static_cast<double>(ShowTimeSec)) show = false;
  if (!show) Show(TutorialObject, false);
}

Routine CountdownTutorial::showing() {
  co_await Seconds(5);
  if (!Quorvel.HUD) co_return;
  co_await Until([] { return !Quorvel.HUD || !Quorvel.HUD->IsShowOption; });
  show = SaveTool::GetInt("FirstPlay") <= 9;
  if (show) SaveTool::SetInt("FirstPlay", 10);
  Show(TutorialObject, show);
}
