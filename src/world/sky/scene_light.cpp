#include "world/sky/scene_light.h"

#include "core/behaviours/visibility.h"
#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/drawing/light.h"
#include "engine/ui/graphics.h"
#include "world/scene/ground_run.h"

DESCRIBE(Custom2DLight, Component) { FIELDS(LightColor, LightObj, Stars) }
DESCRIBE(ScreenLightController, Component) { FIELDS(LightImage, LightColor) }
DESCRIBE(DayAndNight, Component) { FIELDS(Day, Night) }
DESCRIBE(LevelFog, Component) { FIELDS(ColorMultiplyRate) }
DESCRIBE(FireFlashing, Component) { FIELDS(GlowObject, Light, FlashRate) }

// The darker it is, the deeper the colours near the ground.
static Color atGround(Color top) {
  const float share = (0.93f - (top.r + top.g + top.b) / 3) / 0.3f;
  return top * Lerp(Colors::White, {std::sqrt(top.r), std::sqrt(top.g), std::sqrt(top.b)}, share);
}

void Custom2DLight::frame() {
  const Ref<LevelConfig> scene = Quorvel.SceneConfig;
  Show(LightObj, IsNight() || (scene && !scene->HasSky));
  if (!scene) return;
  const bool isNew = std::exchange(Quorvel.IsChangingSceneLight, false) || !Quorvel.IsPlayable;
  if (Stars) Stars->Speed = isNew ? 1 : 0.01f;
  now_ = Lerp(now_, scene->HasSky ? LightColor : scene->ColorStyle, isNew ? 1 : 0.005f);
  Darkness::Set(now_, atGround(now_));
}

void Custom2DLight::disabled() { Darkness::Set(Colors::White); }

void ScreenLightController::frame() {
  if (LightImage) LightImage->Tint = LightColor;
}

void DayAndNight::lateFrame() {
  Show(Day, !IsNight());
  Show(Night, IsNight());
}

void LevelFog::started() {
  GraphicSprite = object().GetAllBelow<Sprite>();
  ColorTmps.assign(GraphicSprite.size(), Colors::Black);
  BGTerrain = object().GetAllBelow<GroundRun>();
  ColorTerrainTmps.assign(BGTerrain.size(), Colors::Black);
}

void FireFlashing::frame() {
  const bool isOn = FlashRate > static_cast<float>(Chance::Whole(1, 99));
  Show(GlowObject, isOn);
  if (Light) Light->object().Show(isOn);
}
