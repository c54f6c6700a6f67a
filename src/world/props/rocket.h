#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

// A festival rocket. Once lit it flies towards its own left, with a trail behind it.
class Rocket : public Component {
 public:
  bool shooted = false;
  float RocketSpeed = 3;
  Ref<Object> FXTransform;  // where the trail sits
  Ref<Object> ShowingFX;    // shown when it is lit
  Ref<Object> FX;           // template of the trail

  void Shoot();

  void physicsStep() override;
  void lateFrame() override;

 private:
  Ref<Object> fxSpawned_;
};

// The frame that a rocket is launched from.
class BangFire : public Component {
 public:
  Ref<Rocket> RocketObj;
  Ref<Object> LauncherObj;  // hidden by the launch
  std::vector<Sound> ShootSound;

  void Launch();
};
