#pragma once
#include "engine/base/color.h"
#include "engine/objects/component.h"

class Light;

// Lights that go with somebody, and those that end soon.

// Shines as strongly as what the player holds and wears.
class PlayerLight : public Component {
 public:
  Ref<Light> SpotLight;
  void physicsStep() override;
};

// Sets a light beside a thing that moves, a little after the thing has appeared.
class CreatePointLight : public Component {
 public:
  Color LightColor{1, 0.76f, 0};
  float Ranged = 3, Intensity = 0.7f;
  Ref<Object> PointLight;     // template
  Ref<Object> LightPosition;  // where it is set first
  Ref<Object> MyPointLighter;
  bool IsEnabled = true;

  void frame() override;
  void lateFrame() override;
  void physicsStep() override;
  void disabled() override;

 private:
  float lifeTime_ = 0;
};

// Goes out when the thing that it belongs to is gone.
class PointLightObject : public Component {
 public:
  Ref<Object> MyBase;
  void enabled() override { delayTmp_ = 0; }
  void lateFrame() override;

 private:
  float delayTmp_ = 0;
};

// A short flash: of a shot, a blow, an explosion. It may shake the ground.
class Flash : public Component {
 public:
  Ref<Light> LightHard, Light2d;
  float Duration = 0.1f;  // seconds
  float EQValue = 0, EQTime = 0;
  float SizeIncrease = 0, StartSize = 0;
  bool FlipLoop = false;  // flickers
  Vec2 SizeFlipMinMax{1, 1};
  float FlipTimeSize = 0.05f;

  void started() override;
  void lateFrame() override;

 private:
  void flicker();
  float timeTmp_ = 0, flipLightTmp_ = 0;
  bool swithFlip_ = false;
};
