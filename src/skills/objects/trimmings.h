#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

class Body;
class Particles;
class Sprite;
class Trail;

// Small things that change only how a skill's object looks and sounds.

// Sounds when it bounces or one of its particles lands, and from then on lies behind everybody.
class BoundSFX : public Component {
 public:
  Ref<Body> Rig;
  std::vector<Sound> SFX;
  bool Active = true;
  float CooldownMax = 0.5f, VolumeMult = 1;
  Ref<Sprite> Renderer;
  Ref<Particles> ParticleRender;

  void PlayBound();
  void BackDepth();
  void Activation(bool active);

  void started() override;
  void frame() override;
  void touchBegan(const Touch& touch) override;

 private:
  float cooldown = 0;
};

// Shakes the view when it appears: the nearer the player, the harder.
class SkillActive : public Component {
 public:
  float EQPower = 0, EQDuration = 0, MaxDistance = 10;
  void enabled() override;
};

// Changes its looks when the skill goes off.
class SkillSpriteActivation : public Component {
 public:
  Ref<Sprite> RendererSprite;
  Picture SpriteActivated;
  Ref<Object> Before, After;
  void Activation();
};

// Swaps a waiting light for a flash.
class SkillTrigger : public Component {
 public:
  Ref<Object> Light, LightFX;
  void Play();
};

// Shortens a trail while its body rests.
class TrailStopByVelocity : public Component {
 public:
  Ref<Body> Rig;
  float StopVelocity = 0.1f, DisableSpeed = 0.5f;
  Ref<::Trail> Trail;

  void started() override;
  void lateFrame() override;
};

// Sounds once, a little later by chance, so that several don't sound as one.
class RandomStartSFX : public Component {
 public:
  Ref<SoundSource> Audio;
  std::vector<Sound> SFX;
  float RandomDelayMax = 0;

  void created() override;
  void started() override { Run(playLater()); }

 private:
  Routine playLater();
};

// Particles that stand still with the game.
class ParticleSpeedController : public Component {
 public:
  Ref<::Particles> Particles;
  void frame() override;
};

// Particles that fade out where they are when their object goes.
class ParticleDisabled : public Component {
 public:
  Ref<Particles> FX;
  float LifeTime = 3;
  void disabled() override;
};
