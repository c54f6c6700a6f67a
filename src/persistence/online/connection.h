#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Button;
class Label;

// The place where lost characters are mourned. Meanwhile their account learns of it; only then the player may leave.
class PermaDeathScene : public Component {
 public:
  Sound ButtonSound;
  Ref<Button> DoneButton;

  void PlayButtonSound();

  void enabled() override;

 private:
  Routine UploadPermadeath();
};

// A line on the stone, another one each time.
class PermadeathText : public Component {
 public:
  std::vector<std::string> ThaiText, EngText;
  Ref<Label> TextToShow;

  void started() override;
};

// Shown only while the device is online.
class NoInternetDisable : public Component {
 public:
  std::vector<Ref<Object>> ObjectsTarget;

  void frame() override;
};

// What needs an account, and what is there for those who have none. Without a connection neither is of use.
class NoSignedInDisable : public Component {
 public:
  std::vector<Ref<Object>> ObjectsTargetDisable;  // shown while signed in
  std::vector<Ref<Object>> ObjectsTargetEnable;   // ... and signed out

  void frame() override;
};
