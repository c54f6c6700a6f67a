#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Image;
class LoadingScene;

// Small things that show, hide, blink or vanish after a time. Seconds stand still with the engine's clock unless told
// otherwise.

// Its objects (or all children) begin the other way round and take their state after a while.
class DelayEnable : public Component {
 public:
  float Delay = 1;
  bool Enable = true;
  std::vector<Ref<Object>> Objects;
  void started() override;
  void frame() override;

 private:
  void show(bool on);
  float timeCounter_ = 0;
};

// The same for one object, on the beat of whole seconds. Who comes from the last boss finds it as it was.
class DelayShow : public Component {
 public:
  Ref<Object> ObjectShow;
  float TimeCount = 0;
  bool Show = true;
  float DelayTime = 0;
  void started() override;
  void frame() override;

 private:
  double timeTmp_ = 0;
};

// Hides its own object after a while.
class DisableDelay : public Component {
 public:
  float TimeDelay = 0;
  void Restart();
  void frame() override;

 private:
  float timeCounter_ = 0;
};

// Shows something after a while, for a while, once. Pauses don't hold it up.
class ShowDelay : public Component {
 public:
  float Delay = 1, Duration = 3;
  Ref<Object> Show;
  void Ending();
  void frame() override;

 private:
  bool passed_ = false;
};

// Shows a button some seconds after its screen opens.
class EnableDelay : public Component {
 public:
  bool Enabled = true;
  float Delay = 2;
  Ref<Object> ButtonGUI;
  void Refresh();
  void enabled() override;
  void frame() override;

 private:
  float timeTmp_ = 0;
};

// Removes its object after a while; it goes with a puff, also when it is merely switched off.
class DestroyDelay : public Component {
 public:
  float Time = 3;
  bool HasFX = true;
  Ref<Object> DestryFX;
  void started() override;
  void disabled() override;
};

// A picture that blinks.
class Fliping : public Component {
 public:
  float Delay = 0.2f;
  void created() override;
  void frame() override;

 private:
  Ref<Image> image_;
  float timeTmp_ = 0;
};

// Leaves the title for another scene as soon as the game root is there.
class ClickToSkipScene : public Component {
 public:
  std::string SceneToGo;
  void ClckToSkip();

 private:
  Routine skip();
  Running skipping_;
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
