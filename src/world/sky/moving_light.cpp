#include "world/sky/moving_light.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/light.h"
#include "engine/time/clock.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(PlayerLight, Component) { FIELDS(SpotLight) }
DESCRIBE(CreatePointLight, Component) { FIELDS(LightColor, Ranged, Intensity, PointLight, LightPosition, IsEnabled) }
DESCRIBE(PointLightObject, Component) {}
DESCRIBE(Flash, Component) {
  FIELDS(LightHard, Light2d, Duration, EQValue, EQTime, SizeIncrease, StartSize, FlipLoop, SizeFlipMinMax, FlipTimeSize)
}

void PlayerLight::physicsStep() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!SpotLight || !player || !player->Inventory) return;
  const float strength = player->Inventory->LightVolumeAll;
  SpotLight->SetEnabled(strength > 0);
  SpotLight->Tint.a = strength;
}

// --- beside a thing

void CreatePointLight::frame() { lifeTime_ += Clock::FrameTime(); }

void CreatePointLight::lateFrame() {
  if (!IsEnabled || MyPointLighter || !LightPosition || !PointLight) return;
  MyPointLighter = Object::Copy(PointLight, LightPosition->Position());
  if (!MyPointLighter) return;
  if (const Ref<PointLightObject> guard = MyPointLighter->Get<PointLightObject>()) guard->MyBase = object();
  if (const Ref<Light> light = MyPointLighter->Get<Light>()) {
    light->Tint = LightColor;
    light->Range = Ranged;
    light->Intensity = Intensity;
  }
}

void CreatePointLight::physicsStep() {
  if (IsEnabled && MyPointLighter) MyPointLighter->SetPosition(object().Position());
}

// A light that is just being set goes out by itself.
void CreatePointLight::disabled() {
  if (lifeTime_ > 1 && MyPointLighter) MyPointLighter->Destroy();
}

void PointLightObject::lateFrame() {
  if (delayTmp_ < 1)
    delayTmp_ += Clock::FrameTime();
  else if (!MyBase || !MyBase->IsActive())
    object().Destroy();
}

// --- flashes

void Flash::started() {
  flipLightTmp_ = Chance::Real(0, FlipTimeSize);
  Quorvel.Eq(EQTime, EQValue);
  if (Duration > 0) object().Destroy(Duration);
  if (SizeIncrease == 0) return;
  for (const Ref<Light>& light : {LightHard, Light2d})
    if (light) light->Range = StartSize;
}

void Flash::lateFrame() {
  timeTmp_ += Clock::FrameTime();
  const float left = Duration > 0 ? std::max(0.0f, 1 - timeTmp_ / Duration) : 0;
  const float growth = 1 + SizeIncrease * Clock::FrameTime();
  if (LightHard) {
    LightHard->Intensity = left;
    LightHard->Range *= growth;
  }
  if (Light2d) {
    Light2d->Tint.a = left;
    Light2d->Range *= growth;
  }
  if (FlipLoop) flicker();
}

void Flash::flicker() {
  flipLightTmp_ += Clock::FrameTime();
  if (flipLightTmp_ >= FlipTimeSize) {
    flipLightTmp_ = 0;
    swithFlip_ = !swithFlip_;
  }
  const float strength = swithFlip_ ? 1 : 0;
  if (Light2d) {
    Light2d->Tint.a = strength;
    if (swithFlip_) Light2d->Range = Chance::Real(SizeFlipMinMax.x, SizeFlipMinMax.y);
  }
  if (LightHard) LightHard->Tint.a = strength;
}
