#pragma once
#include <string>

#include "engine/objects/component.h"

class TutorialShowPages;

// A tip of a screen. It comes some seconds after the screen, until this character has closed it.
class Tutorial : public Component {
 public:
  bool IsShowed = false;
  float Delay = 3;
  Ref<Object> ObjectTutorial;
  std::string Key = "_TUTORIAL1";

  void Close();

  void enabled() override;
  void frame() override;

 private:
  bool working = true;
  float timetmp = 0;
};

// Says that the player is sick, for as long as it lasts; and what to do about it, until that was read.
class SickTutorial : public Component {
 public:
  Ref<Object> Tutorial, Advice;
  bool IsActualLearned = false;

  void Learn();
  void frame() override;
};

// Remembers with each save that the advice for the sick was read.
class TutorialSicks : public Component {
 public:
  Ref<TutorialShowPages> TutorialPage;
  Ref<SickTutorial> ToturialSick;

  void SaveTutorial() const;
};
