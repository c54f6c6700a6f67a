#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Particles;

// Small things that follow the clock and the weather.

// Birds fly by day.
class BirdControl : public Component {
 public:
  Ref<Particles> BirdParticle;
  void frame() override;
};

// Now and then something can be heard: birds by day, crickets at night.
class IdleSoundFX : public Component {
 public:
  bool RandomPlay = true;
  std::vector<Sound> IdleSound, IdleNightSound;
  float DelayMax = 10;  // seconds between two sounds
  float VolumeMult = 1;

  void started() override;
  void frame() override;

 private:
  float pause() const;
  Ref<SoundSource> audio_;
  float timeDelay_ = 0, timeDelayMax_ = 10;
};

// The song of a scene that has no player, and so no hours.
class OwnSong : public Component {
 public:
  int Index = -1;  // in the list of the game's songs
  void started() override;
};

// A camp fire that may or may not burn when one comes, and goes out in the rain.
class CampfirePropHunter : public Component {
 public:
  Ref<Object> Smoke, Fire, Dip;
  float Chance = 50;  // percent
  Ref<SoundSource> Audio;

  void enabled() override;
  void lateFrame() override;
};
