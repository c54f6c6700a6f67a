#pragma once
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"

class Drawn;
class Sprite;
class WorldText;

// Pictures and words that fade in or out.

// Eases a picture to another colour.
class Fader : public Component {
 public:
  Ref<Sprite> SpriteRender;
  Color ColorTarget;
  float Speed = 0.5f;   // share of the way a frame
  float TimeAfter = 0;  // seconds before it begins

  void lateFrame() override;

 private:
  float timeTmp_ = 0;
};

// Eases a picture in when it is first shown.
class OnEnableFader : public Component {
 public:
  Ref<Sprite> SpriteRender;
  float Speed = 1;  // share of the way a frame
  float Alpha = 0.6f;

  void created() override;
  void enabled() override { target_ = Alpha; }
  void lateFrame() override;

 private:
  float alpha_ = 0, target_ = 0;
};

// Fades a picture at an even pace.
class SpriteAlpha : public Component {
 public:
  Ref<Sprite> SpritePlane;
  float StartAlpha = 1;
  float Speed = -0.5f;  // a second
  bool DestroyAfterInvisible = false;

  void started() override;
  void frame() override;

 private:
  float alpha_ = 0;
};

// Fades several pictures at an even pace, up to a limit.
class StartFader : public Component {
 public:
  std::vector<Ref<Sprite>> Renderers;
  float StartAlpha = 0, FadeSpeed = 1, TargetAlpha = 1;

  void started() override { alpha_ = StartAlpha; }
  void frame() override;

 private:
  float alpha_ = 0;
};

// Lets a rising word fade after a while, and writes a number with its commas.
class TextFader : public Component {
 public:
  Ref<Drawn> Mesh;  // what fades with it
  Ref<WorldText> MainText;
  float StartBlendTime = 1;    // seconds
  float BlendingSpeed = 0.5f;  // share a frame

  void RestartFade();

  void frame() override;

 private:
  void showAt(float alpha);
  float startAlpha_ = 1, timeTmp_ = 0;
};
