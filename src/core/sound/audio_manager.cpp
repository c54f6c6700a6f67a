#include "core/sound/audio_manager.h"

#include <algorithm>
#include <cmath>

#include "core/quorvel.h"
#include "engine/time/clock.h"

DESCRIBE(AudioManager, Component) {}
DESCRIBE(SounderObject, Component) { FIELDS(MyAudio) }
DESCRIBE(BGMController, Component) { FIELDS(MusicName, AudioSound) }
DESCRIBE(VolumeStartController, Component) { FIELDS(Speed) }

void AudioManager::Play2DSound(const Sound& sfx, float volume, bool multiple) {
  if (!sfx || (!multiple && justBegan(sfx))) return;
  begun_.push_back({sfx, Clock::RealNow()});
  Audio::Play(sfx, volume);
}

// Ten coins in one frame are one clink.
bool AudioManager::justBegan(const Sound& sfx) {
  constexpr double kMoment = 0.2;
  const double now = Clock::RealNow();
  std::erase_if(begun_, [&](const Begun& b) { return now >= b.at + std::min<double>(kMoment, b.sound.Length()); });
  return std::ranges::find(begun_, sfx, &Begun::sound) != begun_.end();
}

namespace {
Ref<SoundSource> makeSource(const Sound& clip, Vec3 position, float volume) {
  const Ref<Object> place = Object::Make("Sound");
  if (!place) return {};
  place->SetPosition(position);
  const Ref<SoundSource> source = place->Add<SoundSource>();
  source->Clip = clip;
  source->Volume = volume;
  place->Add<SounderObject>()->MyAudio = source;
  return source;
}
}  // namespace

void AudioManager::Play3DSound(const Sound& sound, Vec3 position, float volume, int priority, bool loop,
                               float spatialBlend) {
  if (!sound) return;
  if (priority != 0) return Audio::PlayAt(sound, position, volume);
  if (!loop) return Audio::PlayAt(sound, position, volume, 0, spatialBlend);
  if (Ref<SoundSource> source = makeSource(sound, position, volume)) {
    source->Priority = 0;
    source->Loop = true;
    source->Spatial = spatialBlend;
    source->Play();
  }
}

void AudioManager::Play3DSoundFollow(const Sound& sound, Ref<Object> following, float volume) {
  if (!sound || !following) return;
  if (Ref<SoundSource> source = makeSource(sound, following->Position(), volume)) {
    source->Play();
    source->object().SetParent(following);
  }
}

void SounderObject::lateFrame() {
  if (!MyAudio || !MyAudio->IsPlaying()) object().Destroy();
}

void BGMController::started() { Quorvel.BGMusic = *this; }

void BGMController::PlaySong(int index) {
  if (index == -1 || index == CurrentIndexSong) return;
  CurrentIndexSong = index;
  if (index < 0 || index >= static_cast<int>(MusicName.size())) return;
  if (Sound song = Sound::Load("BGM/" + MusicName[static_cast<size_t>(index)])) nextSong_ = song;
}

void BGMController::lateFrame() {
  constexpr float kSilent = 0.001f;
  if (!AudioSound) return;
  const float target = AudioSound->Clip == nextSong_ ? Quorvel.BGMVolume : 0;
  AudioSound->Volume += (target - AudioSound->Volume) * 0.1f;
  if (AudioSound->Volume > kSilent && AudioSound->IsPlaying()) return;
  // Faded out: the next song takes over. With the music off it waits, and begins when the player turns it on.
  if (Quorvel.BGMVolume <= kSilent) {
    if (AudioSound->IsPlaying()) AudioSound->Stop();
  } else if (nextSong_ && (AudioSound->Clip != nextSong_ || !AudioSound->IsPlaying())) {
    AudioSound->Clip = nextSong_;
    AudioSound->Volume = 0;
    AudioSound->Loop = true;
    AudioSound->Play();
  }
}

void VolumeStartController::enabled() {
  Audio::SetVolume(0);
  TargetVolume = 1;
}

void VolumeStartController::frame() {
  const float volume = Audio::Volume();
  if (volume == TargetVolume) return;
  const float next = Lerp(volume, TargetVolume, Speed);
  Audio::SetVolume(std::abs(TargetVolume - next) < 0.01f ? TargetVolume : next);
}
