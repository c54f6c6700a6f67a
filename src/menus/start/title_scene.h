#pragma once
#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "engine/ui/graphics.h"

// The title: the logo grows along a curve and comes out of the dark, with a sound.
class TitleScene : public Component {
 public:
  Ref<SoundSource> Sound;
  float Delay = 0;  // seconds before the sound
  Ref<Image> Logo;
  std::vector<float> SpeedCurve;  // the logo's size, one value for every half second of the curve
  float AlphaSpeed = 1;

  void created() override;
  void frame() override;

 private:
  float sizeAt(float time) const;
  Routine playSound();

  float indexFrame = 0;
  Vec2 startSize;
};

// Shows the title for a while, then loads the menu in the background.
class LoadingScene : public Component {
 public:
  float LoadingSceneDelay = 3;
  int MenuIndex = 1;  // in the list of scenes
  float Process = 0;
  bool Active = true;  // false holds it back

  void created() override;

 private:
  Routine loadMenu();
};

// Let the title go on to the menu, once the game root, or the screen of the game, is there.
class SureMaker1 : public Component {
 public:
  Ref<LoadingScene> SceneLoader;
  void frame() override;
};
class SureMaker2 : public Component {
 public:
  Ref<LoadingScene> SceneLoader;
  void frame() override;
};

// The short way back to the menu after a restart.
class LoadingToMainmenu : public Component {
 public:
  float BackDelay = 0.5f;
  int MainmenuIndex = 1;

  void created() override;

 private:
  Routine goBack();
};
