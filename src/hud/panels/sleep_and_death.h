#pragma once
#include <vector>

#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"
#include "engine/ui/graphics.h"

// The night: the screen goes dark, the game is saved, and everybody hears that a day has passed.
class GUISleeping : public Component {
 public:
  Ref<Image> Black;

  void Sleep();
  void SleepBed() { Sleep(); }

  void frame() override;

 private:
  Routine sleeping();

  float alpha_ = 0, alphaTarget_ = 0;
};

// The screen of a death that is not the end: the last moment, in grey.
class DeadGrayScale : public Component {
 public:
  Ref<Image> GrayScaleImage;
  float Speed = 30;  // of fading in
  float AlphaBlend = 0;
  Picture SSTexture;  // the last moment

  void hideAllUI();
  static Picture toSprite(const Picture& texture) { return texture; }  // a capture is a picture already
  static Picture FlipTextureVertically(const Picture& texture);

  void enabled() override;
  void frame() override;
  void disabled() override { setAlpha(0); }

 private:
  Routine capture();
  void setAlpha(float alpha);
};

// The screen of a death that is the end.
class GUIPermadeath : public Component {
 public:
  Ref<Object> Fader, AdvancedFX;  // the second only in the harder mode
  std::vector<Sound> DeadSounds;
  Ref<SoundSource> SoundPlayer;

  void Back();

  void created() override;

 private:
  Routine leaving();
};
