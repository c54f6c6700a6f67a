#include "world/scene_light.h"

#include "core/game_timer.h"
#include "core/level_config.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/light.h"
#include "engine/ui/graphics.h"

DESCRIBE(Custom2DLight, Component) { FIELDS(LightColor, LightObj) }
DESCRIBE(ScreenLightController, Component) { FIELDS(LightImage, LightColor) }
DESCRIBE(DayAndNight, Component) { FIELDS(Day, Night) }
DESCRIBE(FireFlashing, Component) { FIELDS(GlowObject, Light, FlashRate) }

bool Custom2DLight::IsNight() {
  if (!Quorvel.timer) return false;
  const float hour = Quorvel.timer->WorldDate.deltaHour;
  return hour > 18 || hour < 6;
}

// Near the ground it is darker, and the colour is deeper.
static Color AtGround(Color top) {
  return {top.r * std::sqrt(top.r), top.g * std::sqrt(top.g), top.b * std::sqrt(top.b)};
}

void Custom2DLight::frame() {
  const Ref<LevelConfig> scene = Quorvel.SceneConfig;
  Show(LightObj, IsNight() || (scene && !scene->HasSky));
  if (!scene) return;
  const bool isNew = std::exchange(Quorvel.IsChangingSceneLight, false) || !Quorvel.IsPlayable;
  now_ = Lerp(now_, scene->HasSky ? LightColor : scene->ColorStyle, isNew ? 1 : 0.005f);
  Darkness::Set(now_, AtGround(now_));
}

void Custom2DLight::disabled() { Darkness::Set(Colors::White); }

void ScreenLightController::frame() {
  if (LightImage) LightImage->Tint = LightColor;
}

void DayAndNight::lateFrame() {
  Show(Day, !Custom2DLight::IsNight());
  Show(Night, Custom2DLight::IsNight());
}

void FireFlashing::frame() {
  const bool isOn = FlashRate > static_cast<float>(Chance::Whole(1, 99));
  Show(GlowObject, isOn);
  if (Light) Light->object().Show(isOn);
}
