/*
 * Components that start sounds or steer a source from their frame callbacks. VolumeGame and
 * RandomSound write the volume anew each frame from Quorvel.SFXVolume, so a changed setting is
 * heard while the sound plays. PlaySoundOnStart waits out its delay in frame, while lateFrame
 * wobbles the graphic for a time that play() sets.
 */
#include "core/sound/sound_behaviours.h"

#include <algorithm>
#include <cmath>

#include "core/clock/game_timer.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"

DESCRIBE(VolumeGame, Component) { FIELDS(Audio) }
DESCRIBE(PlaySoundOnStart, Component) {
  FIELDS(Sounds, Delay, IsPlayed, RepeatCount, Graphic, FX)
  METHODS(Select, PlayAgain)
}
DESCRIBE(RandomSound, Component) {
  FIELDS(Sounds, IsLoop, VolumeMult, AllTime, HourStart, HourEnd, Delay, FadeOut, TimeFade)
  METHODS(Ending)
}
DESCRIBE(DropdownSoundHandler, Component) { FIELDS(dropdown) }

void VolumeGame::started() {
  if (Audio) startVolume_ = Audio->Volume;
}
void VolumeGame::frame() {
  // Multiplies the stored starting volume, since multiplying the current one would shrink it
  // further each frame.
  if (Audio) Audio->Volume = startVolume_ * Quorvel.SFXVolume;
}

void PlaySoundOnStart::frame() {
  // Keeps the cycle open while repeats remain. RepeatCount 3 with Delay 2 sounds at about 2, 4 and
  // 6 seconds, then the count drops to 0 and the flag stays set. RepeatCount 0 sounds once.
  if (RepeatCount > 0) IsPlayed = false;
  if (IsPlayed) return;
  if (timeTmp_ < Delay) {
    timeTmp_ += Clock::FrameTime();
    return;
  }
  play();
  timeTmp_ = 0;
  if (++playCount_ < RepeatCount) return;
  RepeatCount = 0;
  IsPlayed = true;
}

void PlaySoundOnStart::PlayAgain() {
  playCount_ = 0;
  IsPlayed = false;
  play();
}

void PlaySoundOnStart::play() {
  if (FX && !FX->IsPlaying()) FX->Play();
  stunTmp_ = Chance::Real(0.2f, 1);
  PlayOneOf(Sounds, object().Position());
}

void PlaySoundOnStart::lateFrame() {
  if (!Graphic) return;
  float turn = Graphic->LocalRotation();
  if (stunTmp_ > 0) {
    // Swings by up to 10 either way until the time runs out, while the easing below keeps pulling
    // the graphic back to 0.
    turn += std::sin(stunTmp_ * 100) * 10;
    stunTmp_ -= GameFrameTime();
  }
  Graphic->SetLocalRotation(LerpAngle(turn, 0, 0.05f));
}

void RandomSound::started() {
  audioSource_ = Get<SoundSource>();
  if (AllTime) begin();
}

void RandomSound::begin() {
  constexpr float kSamplesPerSecond = 44100;
  const Sound sound = Chance::Pick(Sounds);
  if (!audioSource_ || !sound) return;
  audioSource_->Clip = sound;
  audioSource_->Loop = IsLoop;
  audioSource_->Volume = VolumeMult * Quorvel.SFXVolume;
  // The field counts samples, the source wants seconds: 22050 becomes 0.5.
  audioSource_->Delay = static_cast<float>(Delay) / kSamplesPerSecond;
  audioSource_->Play();
}

void RandomSound::frame() {
  if (!audioSource_) return;
  if (!AllTime) {
    const float hour = Quorvel.timer ? Quorvel.timer->WorldDate.deltaHour : 0;
    // Both ends are exclusive and HourStart must be the smaller: 22 to 6 matches no hour. playing_
    // holds the last answer, so the sound begins and stops only when it changes.
    const bool isTime = hour > HourStart && hour < HourEnd;
    if (isTime && !playing_) begin();
    if (!isTime && playing_) audioSource_->Stop();
    playing_ = isTime;
  }
  float share = 1;
  if (FadeOut) {
    timeTmp_ += Clock::FrameTime();
    // With TimeFade 4, one second leaves 0.75 of the volume; the share never falls below 0.1.
    share = std::clamp(1 - Ratio(timeTmp_, TimeFade), 0.1f, 1.0f);
  }
  audioSource_->Volume = share * VolumeMult * Quorvel.SFXVolume;
}

void RandomSound::Ending() {
  // Let go of the parent first, so that the parent's end doesn't cut the sound short.
  object().SetParent({});
  object().Destroy(TimeFade);
}

void DropdownSoundHandler::started() {
  if (!dropdown) return;
  lastSelectedIndex = dropdown->Value;
  dropdown->OnChange.Add([self = Ref<DropdownSoundHandler>(*this)](const Argument&) {
    if (!self || !self->dropdown) return;
    self->lastSelectedIndex = self->dropdown->Value;
    self->PlaySound();
  });
  dropdown->OnChange.Add([](const Argument&) { PlaySound(); });
}

void DropdownSoundHandler::PlaySound() { Quorvel.PlayButtonSound(true, "PlaySound"); }
