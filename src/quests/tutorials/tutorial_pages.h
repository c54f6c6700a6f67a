#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

struct TutorialPage {
  float Time = 0;  // seconds that it stays
  Ref<Object> page;
  bool Learned = false;
  bool Paused = false;  // the last page of the house
};

// The first lessons, one page after another: some in the house once the letter is read, the others outside once the
// postman has spoken. They are given once on a device.
class TutorialShowPages : public Component {
 public:
  std::vector<TutorialPage> PagesList;
  Sound SoundLearn;

  void StartTutorial();
  void SaveTutorial() const;
  void ResetTutorial();

  void frame() override;

 private:
  struct Progress {
    bool isCanTeach = false;
    bool keepContinue = false;  // beyond the paused page
    float timeTmp = 0;          // since the story has spoken
    float startTutorialTmp = 0;
    float timeNextTutorial = 0;  // for which the present page has been up
    size_t lastShowIndex = 0, specialStartIndex = 0;
    int playSoundIndex = -1;
  };

  void ReLearnedTutorial();
  void waitForStory();
  bool mayShow() const;
  void showNextPage();
  void closeAllPage();
  void playSoundLearn();

  Progress now_;
  bool isStarted_ = false;  // it knows what was learned
};

// The one tip of a device's first game.
class CountdownTutorial : public Component {
 public:
  float ShowTimeSec = 20;
  Ref<Object> TutorialObject;

  void frame() override;

 private:
  Routine showing();

  bool show = true, work = true;
  double timeTmp = 0;  // when it was first shown
};
