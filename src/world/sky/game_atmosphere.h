#pragma once
#include <array>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Custom2DLight;
class Particles;
class ScreenLightController;

// The colours of one part of the day.
struct SkyColor {
  Color Sky;       // multiplies the drawing of the sky
  Color SkyLight;  // multiplies what stands in the world
  Color Fog{1, 0.96f, 0.87f, 0.6f};
  Color Far, Near;            // multiply the far layers, from the horizon to the fields
  std::vector<Color> Colors;  // of the sky from the top to the horizon; none: as the place has it by day
};

// How all that lies behind a place looks at this moment.
struct SkyLook {
  static constexpr std::array<float, 5> kHeights{0, 0.35f, 0.62f, 0.82f, 1};  // where the colours stand
  std::array<Color, 5> colors;
  Color fog, far, near;
  float clear = 1;  // how far the rain has gone
};

// The sky over a scene. It follows the hour and the rain, throws lightning, and paints a rainbow when the sun comes
// back.
class SkySystem : public Component {
 public:
  Ref<Drawn> Sky;
  Ref<Custom2DLight> SceneLight;
  Ref<Sprite> Fog;
  float ColorBlendSpeed = 0.01f;    // share of the way a frame
  Ref<Particles> Rain, Splashes;    // the second where drops meet the ground
  std::vector<SkyColor> SkyColors;  // evenly spread over the day
  Color RainFogColor{0.5f, 0.5f, 0.5f, 0.6f};
  Color RainLight;    // multiplies the far layers meanwhile
  float SkyTime = 1;  // share of the day
  SkyColor TargetColor;
  int Index = 0;
  Ref<Object> Lighting;  // the flash
  float LightingChance = 2;
  std::vector<Sound> LightingSound;
  Ref<Sprite> Rainbow;
  Ref<Object> Stars;

  void started() override;
  void frame() override;

 private:
  void findPlacesColors();
  void showWhatBelongs();
  void takeFirstColors();
  void playRain();
  void splash();
  void throwLightning();
  void chooseColors();
  void blend(float share);
  void paint();
  Routine lightingEffect();
  Routine showRainbow(float time);

  std::array<Color, 5> placesColors_;
  SkyLook look_;
  Color rainSkyColor_;
  float coolDown_ = 0, delayCooldown_ = 2;
  bool isBlending_ = false, isRainbow_ = false, justRained_ = false, beginRaining_ = false;
};

// What a scene has above it; registers itself with the weather.
class GameAtmosphere : public Component {
 public:
  Ref<SkySystem> Sky;
  Ref<ScreenLightController> LightControl;

  void started() override { join(); }
  void frame() override;

 private:
  void join();
};
