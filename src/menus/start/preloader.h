#pragma once
#include <string>
#include <vector>

#include "engine/ui/graphics.h"

class ValueBar;

// The loading screen: up while a scene change is in progress, with a bar and a count of what was loaded.
class Preloader : public Component {
 public:
  Ref<ValueBar> LoadBar;
  Ref<Object> PreLoader;  // the screen itself
  Ref<Label> TextDetail;

  void SetBar(float value, float valueMax);
  void SuddenLoad(bool show);
  std::string GetDataDetail(float kb) const;

  void created() override;
  void enabled() override { counter = 0; }
  void frame() override;

 private:
  void followJourney();

  float counter = 0;
  Ref<Object> Atmosphere;  // of the scene: hidden meanwhile, or its rain would fall into the loading screen
};

// The one picture over the whole wait between two places: the door's moment, the loading, and the dark in which the new
// place gets ready. It fades in, and out with that dark.
class TravelCover : public Component {
 public:
  std::vector<Ref<Object>> While;  // one of them shown: somebody is on the way
  Ref<UiGroup> Cover;
  float Seconds = 0.2f;  // of a fade

  void lateFrame() override;
};

// Where everybody finds the one loading screen.
namespace QuorvelPreloader {
inline Ref<Preloader> preloader;
}

// Holds the turning picture of the busy sign.
class PreloadSetup : public Component {
 public:
  Ref<Object> Rotater;
};

struct TextLoader {
  std::string Text, TextENG;
};

// Tips to read while something loads.
class FakeLoader : public Component {
 public:
  Ref<Label> TextLoaderDetail;
  std::vector<TextLoader> TextAll;
  float ShowTime = 5;

  void enabled() override { showTip(); }
  void frame() override;

 private:
  void showTip();
  float timeTmp = 0;  // since the tip changed
};

// Tells that the game starts, and what to do when it doesn't.
class StartingWarning : public Component {
 public:
  Ref<Label> WarnText;
  float TimeMaximumToWait = 3;

  void enabled() override;
  void frame() override;

 private:
  float timeCounter = 0;
};
