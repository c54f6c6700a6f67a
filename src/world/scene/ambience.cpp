#include "world/scene/ambience.h"

#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/quorvel.h"
#include "core/sound/audio_manager.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/time/clock.h"

DESCRIBE(BirdControl, Component) { FIELDS(BirdParticle) }
DESCRIBE(IdleSoundFX, Component) { FIELDS(RandomPlay, IdleSound, IdleNightSound, DelayMax, VolumeMult) }
DESCRIBE(OwnSong, Component) { FIELDS(Index) }
DESCRIBE(CampfirePropHunter, Component) { FIELDS(Smoke, Fire, Dip, Chance, Audio) }

void BirdControl::frame() {
  if (!BirdParticle || !Quorvel.timer) return;
  const float hour = Quorvel.timer->WorldDate.deltaHour;
  if (hour < 5 || hour >= 19)
    BirdParticle->Stop();
  else if (Quorvel.TimeScale <= 0)
    BirdParticle->Pause();
  else if (!BirdParticle->IsPlaying())
    BirdParticle->Play();
}

void IdleSoundFX::started() {
  audio_ = object().Need<SoundSource>();
  timeDelayMax_ = pause();
}

float IdleSoundFX::pause() const { return RandomPlay ? Chance::Real(0, DelayMax) : DelayMax; }

void IdleSoundFX::frame() {
  audio_->Volume = Quorvel.SFXVolume;
  if (timeDelay_ < timeDelayMax_) {
    timeDelay_ += Clock::FrameTime();
    return;
  }
  const float time = Quorvel.timer ? Quorvel.timer->WorldDate.Time : 0;
  const bool isDay = time > 0.3f && time < 0.65f;
  if (const Sound sound = Chance::Pick(isDay ? IdleSound : IdleNightSound)) audio_->PlayOnce(sound, VolumeMult * Quorvel.SFXVolume);
  timeDelayMax_ = pause();
  timeDelay_ = 0;
}

void OwnSong::started() {
  if (Quorvel.BGMusic) Quorvel.BGMusic->PlaySong(Index);
}

void CampfirePropHunter::enabled() {
  if (Fire && Chance > 0) Fire->Show(Chance > static_cast<float>(::Chance::Whole(0, 101)));
}

void CampfirePropHunter::lateFrame() {
  const bool isRaining = Quorvel.world && Quorvel.world->IsRaining;
  if (isRaining && Fire && Smoke) Fire->Hide();
  const bool burns = IsShown(Fire);
  if (Audio) {
    Audio->Loop = true;
    Audio->Volume = burns ? Quorvel.SFXVolume : 0;
    if (burns && !Audio->IsPlaying()) Audio->Play();
  }
  Show(Smoke, !burns);
  Show(Dip, isRaining || !burns);
}
