#pragma once
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"

class EnableFader;
class GroundRun;
class Image;
class Light;
class Sprite;

// Darkens a scene by the hour of the day, or as the scene itself wants when it has no sky, and switches its lamps.
class Custom2DLight : public Component {
 public:
  Color LightColor;      // from the sky
  Ref<Object> LightObj;  // all that shines at night only
  Ref<EnableFader> Stars;

  void frame() override;
  void disabled() override;

 private:
  Color now_;
};

// Tints a picture that covers the screen.
class ScreenLightController : public Component {
 public:
  Ref<Image> LightImage;
  Color LightColor;
  void frame() override;
};

// Shows one thing by day and another at night: a sunbeam, lit windows.
class DayAndNight : public Component {
 public:
  Ref<Object> Day, Night;
  void started() override { lateFrame(); }
  void lateFrame() override;
};

// Marks the pictures that a place's fog would lie over. The fog itself is drawn by the far layers.
class LevelFog : public Component {
 public:
  float ColorMultiplyRate = 1;
  std::vector<Ref<Sprite>> GraphicSprite;
  std::vector<Ref<GroundRun>> BGTerrain;
  std::vector<Color> ColorTmps, ColorTerrainTmps;

  void SetFog(Color, float) {}
  void ApplyFogColor(Color) {}

  void started() override;
};

// A glow that comes and goes.
class FireFlashing : public Component {
 public:
  Ref<Object> GlowObject;
  Ref<::Light> Light;
  float FlashRate = 0;  // percent
  void frame() override;
};
